#pragma once

#include <gmock/gmock.h>

#include "data/Support.h"
#include "data/cosmetics/PaintJobData.h"
#include "metagame/MetagameFixture.h"
#include "store/daily-login-rewards/get_all_reward_tracks_response.pb.h"
#include "support/FakeMetagameClient.h"

namespace Stratolance {

/// Answers requests for the daily rewards by itself, because every test sends them.
class FakeMetagameClient final : public Support::FakeMetagameClient {
public:
    protos::v1::daily::GetAllRewardTracksResponse dailyRewards;

    void Send(Quenza::QuenzaRequest request) override {
        if (request.route != "metagame.dailyLoginRewardsHandler.getAllPlayerRewardTracks") {
            return Support::FakeMetagameClient::Send(std::move(request));
        }
        request.Reply(AsReceived(dailyRewards));
    }
};

/// Caches and requestors with a fake server, and the configuration that ships with the game.
class MetagameTest : public DataTest, protected MetagameFixture<FakeMetagameClient> {
protected:
    MetagameTest();

    /// Runs a frame, so that callbacks, observers and ticks are called.
    void RunFrame() { world.RunFrame(0.02); }
    /// Answers the only pending request, and fails if there are several.
    void Answer(const Protocol::Message& reply) {
        ASSERT_EQ(client.requests.size(), 1u);
        client.Answer(reply);
        RunFrame();
    }
    template <class Section>
    void Configure(Section& section, const char* json) {
        section.SetDefault(Engine::ParseJson(json));
    }

    // Results that the last operation reported to its caller.
    int successes = 0;
    std::vector<std::string> failures;
    OnSuccess<> success = [this] { ++successes; };
    OnFailure failure = [this](const MetagameError& error) { failures.push_back(error.code); };
};

}  // namespace Stratolance
