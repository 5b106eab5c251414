#include "engine/device/DeviceInfo.h"

#include <cstdlib>
#include <cstring>
#include <ctime>
#include <sstream>

#include <unicode/locid.h>

#include "engine/device/MachineInfo.h"
#include "engine/world/World.h"

namespace Engine {
namespace {

/// Returns the player's locale, as other programs determine it: empty variables count as unset. ICU would take an empty
/// LC_ALL for English.
icu::Locale UsersLocale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* chosen = std::getenv(name);
        if (!chosen || !*chosen) continue;
        const icu::Locale locale = icu::Locale::createCanonical(chosen);
        const std::string_view language = locale.getLanguage();
        return language == "c" || language == "posix" ? icu::Locale("en", "US", "POSIX") : locale;
    }
    return icu::Locale::getDefault();
}

/// Returns the languages that the player understands, best first. They may differ from that of their country. The
/// locales "C" and "POSIX" mean English.
std::vector<icu::Locale> UsersLanguages() {
    const icu::Locale locale = UsersLocale();
    std::vector<icu::Locale> languages;
    const char* wishes = std::getenv("LANGUAGE");
    const bool isPlain = std::string_view(locale.getVariant()) == "POSIX";
    std::istringstream list(isPlain || !wishes ? "" : wishes);
    for (std::string wish; std::getline(list, wish, ':');) {
        if (!wish.empty()) languages.push_back(icu::Locale::createCanonical(wish.c_str()));
    }
    languages.push_back(locale);
    return languages;
}

/// Returns the player's languages as codes, such as "pt-BR" or "es".
Json CodesOfLanguages() {
    Json codes = Json::array();
    for (const icu::Locale& one : UsersLanguages()) {
        const std::string language = one.getLanguage(), country = one.getCountry();
        codes.push_back(country.empty() ? language : language + "-" + country);
    }
    return codes;
}

std::string Region() {
    icu::Locale locale = UsersLocale();
    UErrorCode status = U_ZERO_ERROR;
    if (!*locale.getCountry()) locale.addLikelySubtags(status);
    return locale.getCountry();
}

/// Returns the English name of the player's country, such as "Brazil".
std::string NameOfRegion() {
    icu::UnicodeString name;
    std::string text;
    return icu::Locale("", Region().c_str()).getDisplayCountry(icu::Locale::getEnglish(), name).toUTF8String(text);
}
/// Returns the English name of the player's language, such as "Portuguese".
std::string NameOfLanguage() {
    icu::UnicodeString name;
    std::string text;
    return UsersLanguages().front().getDisplayLanguage(icu::Locale::getEnglish(), name).toUTF8String(text);
}

/// Returns the local time's offset from UTC, such as "+02:00".
std::string TimeZone(World& world) {
    TimeSpan offset = world.Time().LocalOffset();
    return (offset < TimeSpan() ? "-" : "+") + offset.Duration().ToString("hh\\:mm");
}

/// Returns when the computer was started, in Unix milliseconds. Based on the wall clock, so it changes if somebody sets
/// the clock.
int64_t BootMilliseconds(World& world) {
    double running = world.Time().RealSinceStart();
    if (world.Options().realTime) {
        timespec sinceBoot{};
        clock_gettime(CLOCK_BOOTTIME, &sinceBoot);
        running = double(sinceBoot.tv_sec) + double(sinceBoot.tv_nsec) * 1e-9;
    }
    return world.Time().UtcNow().ToUnixMilliseconds() - int64_t(running * 1000);
}

}  // namespace

DeviceClass DeviceInfoClass(World& world) {
    return [&world](std::string_view method, const std::vector<Json>&, const DeviceListener&) -> Json {
        const MachineInfo& machine = MachineInfo::Get();
        if (method == "getDeviceModel" || method == "getDevice") return machine.model;
        if (method == "getBrand") return machine.brand;
        if (method == "getSystemVersion") return machine.systemVersion;
        if (method == "getAndroidId") return machine.uniqueId;
        if (method == "getRegionCode") return Region();
        if (method == "getLanguageCode") return UsersLanguages().front().getLanguage();
        if (method == "getLanguageCodes") return CodesOfLanguages();
        if (method == "getRegionName") return NameOfRegion();
        if (method == "getLanguageName") return NameOfLanguage();
        if (method == "getRegionTimezone") return TimeZone(world);
        if (method == "getSystemBootTime") return BootMilliseconds(world);
        return {};
    };
}

void RestoreLocaleAfterSteam() {
    const char* all = std::getenv("LC_ALL");
    if (!std::getenv("SteamGameId") || !all || std::strcmp(all, "C") != 0) return;
    const char* own = std::getenv("HOST_LC_ALL");  // missing or empty if the player only uses LANG and the like
    own && *own ? setenv("LC_ALL", own, true) : unsetenv("LC_ALL");
}

}  // namespace Engine
