/*
 * Translates between provider types and the names that the services use. Both directions try the
 * table of special names first, then fall back on the enumerator's name.
 */
#include "platform/core/account/ProviderType.h"

#include "engine/base/EnumNames.h"
#include "engine/base/Text.h"

namespace Harrowen::Platform {
namespace {

/// Providers that the services call by another name than the enumerator's.
constexpr std::pair<ProviderType, const char*> WireNames[] = {{ProviderType::GooglePlayGames, "googleplay"},
                                                              {ProviderType::SignInWithApple, "appleid"},
                                                              {ProviderType::SignInWithGoogle, "googlesignin"},
                                                              {ProviderType::Dummy, "dummyemail"}};

}  // namespace

std::string ProviderTypes::ToCanonicalString(ProviderType type) {
    for (const auto& [known, name] : WireNames) {
        if (known == type) return name;
    }
    // GameCenter becomes "gamecenter"; a value without an enumerator, such as 7, becomes "7".
    const std::string_view name = Engine::EnumName(type);
    return name.empty() ? std::to_string(int(type)) : Engine::ToLower(name);
}

std::optional<ProviderType> ProviderTypes::From(std::string_view text) {
    for (const auto& [type, name] : WireNames) {
        // Only the input is lowered, so names in the table must be lower case to match.
        if (Engine::ToLower(text) == name) return type;
    }
    return Engine::EnumFromName<ProviderType>(text);
}

std::optional<ProviderUserInfo> ProviderUserInfo::FromProvider(const Provider& provider) {
    // An unknown name gives an empty result; the user id is passed on unchecked.
    const auto type = ProviderTypes::From(provider.ProviderName);
    return type ? std::optional(ProviderUserInfo{*type, provider.ProviderUserId}) : std::nullopt;
}

}  // namespace Harrowen::Platform
