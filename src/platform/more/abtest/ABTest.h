#pragma once

#include "platform/api/configuration/ABTest.h"
#include "platform/more/remoteconfig/RemoteConfig.h"

namespace Harrowen::Platform {

/// The tests that this player takes part in, as the older configuration service says. The game reads what each is about
/// from its configuration; here it is remembered, reported and told to the service. Main thread only.
class ABTest {
public:
    /// The configuration outlives it. The host is that of the experiments service.
    ABTest(ABTestOptions options, RemoteConfig& remoteConfig, std::string experimentsHost);
    ABTest(const ABTest&) = delete;
    ABTest& operator=(const ABTest&) = delete;

    std::vector<ABTestTest> GetTests() const;
    /// From now on, also after restarts, the player takes part in no test that he doesn't know.
    void DisableNewTests();
    void ResetDisableNewTests();
    /// Until the service tells of this test again.
    void DisableSpecificTest(const std::string& testName);

private:
    void ConfigUpdated();
    /// Adds the delivered tests to the known ones. True when one was refused, which the service has to know.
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

/// In the world's preferences; a second store may keep them too.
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

/// The same for the same tests in any order.
int CalculateTestsHash(std::vector<ABTestTest> tests);

}  // namespace Harrowen::Platform
