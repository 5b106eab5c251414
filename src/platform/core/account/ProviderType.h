#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Describe.h"

namespace Harrowen::Platform {

/// Login providers through which players can recover their account.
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

    /// Returns the services' name for the provider, such as "googleplay".
    static std::string ToCanonicalString(ProviderType type);
    /// Accepts the services' name or the enumerator's, in any letter case. Empty if the name is unknown.
    static std::optional<ProviderType> From(std::string_view name);
};

/// A provider that is linked to an account, as the authentication service sends it.
struct Provider {
    std::string ProviderName, ProviderUserId;
    void Describe(Engine::Fields& f) { f("providerName", ProviderName)("providerUserId", ProviderUserId); }
};

/// A linked provider of a known type.
struct ProviderUserInfo {
    Platform::ProviderType ProviderType;
    std::string UserId;

    static std::optional<ProviderUserInfo> FromProvider(const Provider& provider);
    friend bool operator==(const ProviderUserInfo&, const ProviderUserInfo&) = default;
};

}  // namespace Harrowen::Platform
