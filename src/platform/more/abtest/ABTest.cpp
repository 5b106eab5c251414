/*
 * Keeps a stored list of the A/B tests known for this player and brings it in line with each
 * delivered configuration. The constructor fills in defaults for the parts that the game hasn't
 * provided, subscribes to configuration changes and passes on the stored tests. From then on, each
 * change runs ConfigUpdated(): load, merge, save, log, send the versions back as request
 * parameters, and report the experiments. The separate switch against new tests is stored too and
 * makes the merge burn them.
 */
#include "platform/more/abtest/ABTest.h"

#include <algorithm>

#include <unicode/unistr.h>

#include "engine/base/Crypto.h"

namespace Harrowen::Platform {
namespace {

// Stored data is found only by these exact strings. Changing the spelling of one, even
// "KnowTests", would lose the player's tests or the choice to refuse new ones.
constexpr const char* KnownTestsKey = "ABTest.KnowTests";
constexpr const char* DisabledKey = "Dravo.ABTests.DisableTestsForUser";
constexpr const char* LastHashKey = "Dravo.ABTests.DefaultSerializer.LastSavedHash";

Engine::Preferences& Stored() {
    return Engine::World::Current().GetPreferences();
}

class DefaultConfig final : public IConfig {
public:
    explicit DefaultConfig(RemoteConfig& source) : source(source) {}

    std::shared_ptr<const ABTestConfig> Get() override {
        auto config = source.Get<std::shared_ptr<ABTestConfig>>("DravoABTests");
        if (!config) return nullptr;
        // The tracking data has its own key in the remote config and is added to a copy, so that
        // the object shared with the source stays as it was delivered.
        const auto complete = std::make_shared<ABTestConfig>(*config);
        complete->SegXPTracking = source.Get<SegXPTracking>("SegXPTracking");
        return complete;
    }
    Engine::Event<>& Update() override { return source.ConfigChanged; }
    void AddCustomParameters(std::shared_ptr<const Parameters> parameters, bool update) override {
        source.AddCustomParameters(std::move(parameters));
        if (update) source.ForceUpdate();
    }

private:
    RemoteConfig& source;
};

/// Only stores a flag for each event in the preferences. Games that want these events in their analytics provide their
/// own logger.
class DefaultLogger final : public IABTestAnalyticsLogger {
public:
    void LogEvent(const std::string& name, const Engine::OrderedMap<std::string, std::string>& parameters) override {
        std::string key = "ABTestLogEvent" + name;
        // Only the values enter the key, not the parameter names. The same test with the same
        // version and group gives the same key and is stored once; another group gives a new key.
        for (const auto& [parameter, value] : parameters) key += value;
        if (!Stored().Has(key)) Stored().SetInt(key, 1);
    }
};

void PostToExperiments(const std::string& url, const std::string& path, const std::string& data) {
    // Without a host nothing is sent. The reply is ignored, so a failed report isn't repeated
    // here.
    if (!url.empty()) SecureNetworking::Post(url, path, {}, {}, data, [](const SecureNetworking::Response*) {});
}

}  // namespace

ABTest::ABTest(ABTestOptions given, RemoteConfig& remoteConfig, std::string experimentsHost)
    : options(std::move(given)), experimentsHost(std::move(experimentsHost)) {
    // Fill these four before anything else: the lines below and the other methods call them
    // without checking for null.
    if (!options.customConfig) options.customConfig = std::make_shared<DefaultConfig>(remoteConfig);
    if (!options.customTestSerializer) options.customTestSerializer = std::make_shared<DefaultSerializer>();
    if (!options.customLogger) options.customLogger = std::make_shared<DefaultLogger>();
    if (!options.customSegXpTrackingCallback) options.customSegXpTrackingCallback = PostToExperiments;
    // The mere presence of the key counts, not its value, which is why ResetDisableNewTests()
    // deletes it.
    areUpdatesAllowed = !Stored().Has(DisabledKey);
    // The handler captures `this`, so the object must stay at its address while the subscription
    // exists.
    updates = options.customConfig->Update().Subscribe([this] { ConfigUpdated(); });
    UpdateRemoteConfig(options.customTestSerializer->Load(), false);
}

// Returns the tests as delivered, not the stored list, so a test that was burned only in the store
// doesn't appear burned here.
std::vector<ABTestTest> ABTest::GetTests() const {
    const auto config = options.customConfig->Get();
    return config && config->tests ? *config->tests : std::vector<ABTestTest>();
}

// Doesn't touch tests that are already known. New ones are still recorded, but Merge() burns them.
void ABTest::DisableNewTests() {
    Stored().SetInt(DisabledKey, 1);
    Stored().Save();
    areUpdatesAllowed = false;
}

void ABTest::ResetDisableNewTests() {
    Stored().Delete(DisabledKey);
    Stored().Save();
    areUpdatesAllowed = true;
}

void ABTest::DisableSpecificTest(const std::string& testName) {
    auto known = options.customTestSerializer->Load();
    auto test = std::ranges::find(known, testName, &ABTestTest::name);
    // Inserting can invalidate iterators, so `test` is set to the one that insert() returns before
    // it is used again.
    if (test == known.end()) test = known.insert(known.end(), ABTestTest{.name = testName, .group = {}, .version = 1});
    test->Burn();
    options.customTestSerializer->Save(known);
}

void ABTest::ConfigUpdated() {
    const auto config = options.customConfig->Get();
    if (!config || !config->tests) return;
    auto tests = options.customTestSerializer->Load();
    const bool forceUpdate = Merge(*config->tests, tests);
    // Save before the forced update below. If that raises another change, the refused tests are
    // then known, Merge() returns false, and no further update is forced.
    options.customTestSerializer->Save(tests);
    LogAttribution(tests, config->SegXPTracking);
    UpdateRemoteConfig(tests, forceUpdate);
    TrackExperiments(tests, config->SegXPTracking);
}

// Returns whether a new test was refused. Example with updates disabled: if A is known with
// version 1, and A with version 2 and B are delivered, A gets version 2, B is added and burned,
// and the result is true. Known tests that weren't delivered stay in the list.
bool ABTest::Merge(const std::vector<ABTestTest>& delivered, std::vector<ABTestTest>& known) const {
    bool hasRefused = false;
    for (const ABTestTest& test : delivered) {
        const auto same = std::ranges::find(known, test.name, &ABTestTest::name);
        if (same != known.end()) {
            same->version = test.version;
            same->group = test.group;
            same->state = test.state;
            continue;
        }
        known.push_back(test);
        if (areUpdatesAllowed) continue;
        known.back().Burn();
        hasRefused = true;
    }
    return hasRefused;
}

void ABTest::LogAttribution(const std::vector<ABTestTest>& tests, const SegXPTracking& tracking) const {
    for (const ABTestTest& test : tests) {
        // Goes through the whole known list at each change, so the same attribution reaches the
        // logger repeatedly; the default logger stores it once.
        if (!test.IsTrackable()) continue;
        Engine::OrderedMap<std::string, std::string> parameters{
            {"name", test.name}, {"version", std::to_string(test.version)}, {"group", test.FormattedGroup()}};
        if (test.isSegxpExperiment && !tracking.trackingKey.empty()) {
            parameters[tracking.trackingKey] = tracking.trackingValue;
        }
        options.customLogger->LogEvent("ABTestAttribution", parameters);
    }
}

void ABTest::UpdateRemoteConfig(const std::vector<ABTestTest>& tests, bool forceUpdate) {
    // The list is refilled in place and the same pointer is passed on again. A test "color" with
    // version 2 becomes the parameter "abt[color]" with the value "2"; finished tests are left
    // out.
    parameters->clear();
    for (const ABTestTest& test : tests) {
        if (!test.IsFinished()) parameters->emplace_back("abt[" + test.name + "]", std::to_string(test.version));
    }
    options.customConfig->AddCustomParameters(parameters, forceUpdate);
}

void ABTest::TrackExperiments(const std::vector<ABTestTest>& tests, const SegXPTracking& tracking) const {
    Engine::Json names = Engine::Json::array();
    for (const ABTestTest& test : tests) {
        if (test.isSegxpExperiment) names.push_back(test.name);
    }
    // Without such a test or without a tracking id, there is nothing to report.
    if (names.empty() || tracking.trackingValue.empty()) return;
    options.customSegXpTrackingCallback(
        experimentsHost, "/api/v1/experiments/trackings",
        Engine::JsonText({{"tracking_id", tracking.trackingValue}, {"experiment_slugs", std::move(names)}}));
}

// Stored tests

void DefaultSerializer::Save(const std::vector<ABTestTest>& tests) {
    Stored().SetString(KnownTestsKey, Engine::Base64(Engine::ToJsonText(tests)));
    if (remoteStore) {
        remoteStore->Save(tests);
        // The hash describes the list just given to the remote store, so both are updated together
        // and only if there is such a store.
        Stored().SetInt(LastHashKey, CalculateTestsHash(tests));
    }
    Stored().Save();
}

std::vector<ABTestTest> DefaultSerializer::Load() {
    const std::string stored = Stored().GetString(KnownTestsKey);
    if (stored.empty()) return {};
    try {
        // Invalid Base64 becomes an empty text, which isn't valid JSON either, so both kinds of
        // damage reach the handler below.
        return Engine::FromJson<std::vector<ABTestTest>>(Engine::FromBase64(stored).value_or(""));
    } catch (const Engine::JsonError&) {
        // Discards the damaged list, also in the remote store, so that the next Load() starts from
        // an empty one.
        Clear();
        return {};
    }
}

void DefaultSerializer::Clear() {
    Stored().Delete(KnownTestsKey);
    if (remoteStore) remoteStore->Clear();
}

int CalculateTestsHash(std::vector<ABTestTest> tests) {
    const auto wide = [](const std::string& text) { return icu::UnicodeString::fromUTF8(text); };
    // Sorting a copy by name makes the hash independent of the list's order. Names are compared as
    // UTF-16, and tests with equal names keep their relative order.
    std::ranges::stable_sort(
        tests, [&](const ABTestTest& a, const ABTestTest& b) { return wide(a.name).compare(wide(b.name)) < 0; });
    icu::UnicodeString all;
    for (const ABTestTest& test : tests) all += wide(test.ToString());
    uint32_t hashes[] = {5381, 5381};
    // UTF-16 units at even positions go into the first hash, those at odd positions into the
    // second, up to the first null character. For "ab", the first becomes 5381 * 33 ^ 97 = 177604
    // and the second 5381 * 33 ^ 98 = 177607. The hashes are unsigned, so overflow wraps around in
    // a defined way.
    for (int i = 0; i < all.length() && all[i] != 0; ++i) hashes[i % 2] = (hashes[i % 2] * 33) ^ all[i];
    return int(hashes[0] + hashes[1] * 1'566'083'941u);
}

}  // namespace Harrowen::Platform
