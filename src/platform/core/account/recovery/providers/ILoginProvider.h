#pragma once

#include "engine/world/Task.h"
#include "platform/api/PlayerInfoFromProvider.h"
#include "platform/core/account/ProviderType.h"

namespace Harrowen::Platform {

/// A service at which players can sign in to recover their account. Main thread only.
class ILoginProvider : public Engine::Object {
public:
    explicit ILoginProvider(ProviderType type) : providerName(ProviderTypes::ToCanonicalString(type)) {}

    /// Whether the provider works on this device. If not, don't call its other functions.
    virtual bool IsEnabled() const = 0;
    /// Always completes, even after a failure.
    virtual Engine::Task<ProviderLogin> Login() = 0;
    /// Starts the sign-out, which may finish later. Returns false if signing out isn't possible.
    virtual bool Logout() = 0;
    virtual bool IsLogged() const = 0;
    virtual bool IsWaitingLoginResponse() const { return false; }
    /// Returns the player who is signed in, or the last one who was. Null if none is known.
    virtual const PlayerInfoFromProvider* Player() const = 0;

    std::string GetUserId() const { return Player() ? Player()->id : std::string(); }
    std::string GetUserToken() const { return Player() ? Player()->token : std::string(); }
    std::string GetUserAccessToken() const { return Player() ? Player()->accessToken : std::string(); }
    /// Returns the authentication service's name for the provider.
    const std::string& GetProviderName() const { return providerName; }

    /// Whether the current account is linked to this provider, according to the authentication service's last answer.
    bool IsAssociated = false;

private:
    std::string providerName;
};

}  // namespace Harrowen::Platform
