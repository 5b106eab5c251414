#pragma once

#include "engine/world/Task.h"
#include "platform/api/PlayerInfoFromProvider.h"
#include "platform/core/account/ProviderType.h"

namespace Harrowen::Platform {

/// One service elsewhere at which the player can sign in. Main thread only.
class ILoginProvider : public Engine::Object {
public:
    explicit ILoginProvider(ProviderType type) : providerName(ProviderTypes::ToCanonicalString(type)) {}

    /// Whether it can work on this device. Nothing else is asked of one that can't.
    virtual bool IsEnabled() const = 0;
    /// Always answers.
    virtual Engine::Task<ProviderLogin> Login() = 0;
    /// Whether the player is signed out, or will be soon.
    virtual bool Logout() = 0;
    virtual bool IsLogged() const = 0;
    virtual bool IsWaitingLoginResponse() const { return false; }
    /// Who is, or was last, signed in; null when nobody was.
    virtual const PlayerInfoFromProvider* Player() const = 0;

    std::string GetUserId() const { return Player() ? Player()->id : std::string(); }
    std::string GetUserToken() const { return Player() ? Player()->token : std::string(); }
    std::string GetUserAccessToken() const { return Player() ? Player()->accessToken : std::string(); }
    /// As the authentication service knows it.
    const std::string& GetProviderName() const { return providerName; }

    /// Whether the current account is linked to it, as far as the authentication service told.
    bool IsAssociated = false;

private:
    std::string providerName;
};

}  // namespace Harrowen::Platform
