#pragma once

#include "platform/api/configuration/ABTest.h"
#include "platform/more/remoteconfig/RemoteConfig.h"

namespace Harrowen::Platform {

/// The A/B tests that the player takes part in, according to the older configuration service. The game reads the
/// content of each test from its configuration. This class stores the tests and reports them to the experiments
/// service. Analytics events about them go only to the customLogger of ABTestOptions. Use it only on the main thread.
class ABTest {
public:
    /// remoteConfig must outlive this object. experimentsHost is the address of the experiments service.
    ABTest(ABTestOptions options, RemoteConfig& remoteConfig, std::string experimentsHost);
    ABTest(const ABTest&) = delete;
    ABTest& operator=(const ABTest&) = delete;

    std::vector<ABTestTest> GetTests() const;
    /// Keeps the player out of all tests that they aren't in yet, even after a restart of the game.
    /// ResetDisableNewTests allows new tests again.
    void DisableNewTests();
    void ResetDisableNewTests();
    /// Takes the player out of this test until the service sends it again.
    void DisableSpecificTest(const std::string& testName);

private:
    void ConfigUpdated();
    /// Adds the received tests to the known ones, or updates them. Returns true if a new test was refused, which must
    /// be reported to the service.
    bool Merge(const std::vector<ABTestTest>& delivered, std::vector<ABTestTest>& known) const;
    void LogAttribution(const std::vector<ABTestTest>& tests, const SegXPTracking& tracking) const;
    void UpdateRemoteConfig(const std::vector<ABTestTest>& tests, bool forceUpdate);
    void TrackExperiments(const std::vector<ABTestTest>& tests, const SegXPTracking& tracking) const;

    ABTestOptions options;
    const std::string experimentsHost;
    const std::shared_ptr<IConfig::Parameters> parameters = std::make_shared<IConfig::Parameters>();
    bool areUpdatesAllowed = true;
    Engine::Subscription updates;
};

/// Stores the tests in the world's preferences and, if given, in a second store.
class DefaultSerializer final : public ITestSerializer {
public:
    explicit DefaultSerializer(std::shared_ptr<ITestSerializer> remoteStore = {})
        : remoteStore(std::move(remoteStore)) {}
    void Save(const std::vector<ABTestTest>& tests) override;
    std::vector<ABTestTest> Load() override;
    void Clear() override;

private:
    const std::shared_ptr<ITestSerializer> remoteStore;
};

/// Returns a hash that doesn't depend on the order of the tests.
int CalculateTestsHash(std::vector<ABTestTest> tests);

}  // namespace Harrowen::Platform
