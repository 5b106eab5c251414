#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Describe.h"

namespace Harrowen::Platform {

/// Where else the player may have an identity by which his account is found again.
enum class ProviderType {
    GameCenter = 0,
    GooglePlayGames = 1,
    Facebook = 2,
    SignInWithApple = 3,
    DeviceId = 4,
    SignInWithGoogle = 5,
    Dummy = 99,
    Test = 100
};

class ProviderTypes {
public:
    static constexpr std::array All{
        ProviderType::GameCenter, ProviderType::GooglePlayGames,  ProviderType::Facebook, ProviderType::SignInWithApple,
        ProviderType::DeviceId,   ProviderType::SignInWithGoogle, ProviderType::Dummy,    ProviderType::Test};

    /// As the services call it, such as "googleplay".
    static std::string ToCanonicalString(ProviderType type);
    /// Of the services' name or of the enumerator's, in any letter case.
    static std::optional<ProviderType> From(std::string_view name);
};

/// One identity that is linked to an account, as the authentication service tells it.
struct Provider {
    std::string ProviderName, ProviderUserId;
    void Describe(Engine::Fields& f) { f("providerName", ProviderName)("providerUserId", ProviderUserId); }
};

/// The same of a provider that this platform knows.
struct ProviderUserInfo {
    Platform::ProviderType ProviderType;
    std::string UserId;

    static std::optional<ProviderUserInfo> FromProvider(const Provider& provider);
    friend bool operator==(const ProviderUserInfo&, const ProviderUserInfo&) = default;
};

}  // namespace Harrowen::Platform
