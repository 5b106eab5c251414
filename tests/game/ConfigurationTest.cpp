#include <gmock/gmock.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/base/Text.h"
#include "engine/ui/text/Text.h"
#include "game/RunRecord.h"
#include "match/control/client/MatchControllerClient.h"
#include "screens/hangar/HangarView.h"
#include "screens/lobby/LobbyViewController.h"
#include "support/ChangedContent.h"
#include "support/LogLines.h"
#include "ui/framework/overlays/ToastView.h"

using namespace Stratolance;
using testing::HasSubstr;
using testing::Not;

namespace {

/// Runs the whole game without a screen, on its own server whose operator left out a part of the configuration.
class ConfigurationTest : public testing::TestWithParam<int> {
protected:
    enum class End { OnTheWay, ReadsThatThereIsNoBattle, InTheAir };

    /// Plays from the start through hangar and lobby, and returns how far the player came.
    End Play() {
        Engine::World world({.content = content.folder, .waitsForAnswers = true});
        Support::LogLines& lines = Support::LogLines::Of(world);
        world.Time().SetWallClock(
            [&world] { return Engine::DateTime(2026, 1, 1).AddSeconds(world.Time().UnscaledNow()); });
        RunRecord record;
        RunRecord::Lend(world, record);
        EnvPlayerPrefs::FinishedOfflineTutorial = true;
        world.GetScenes().Load("StartScene");
        const End end = Play(world, record);
        log = Engine::Join(lines.Take(), "\n");
        return end;
    }

    /// Returns true if this run of the test has to leave the section or member out. Each of the eight runs omits every
    /// eighth one. Battles need the first two sections, and without fuel the lobby shows a question.
    bool IsInShare(const std::string& name) {
        if (name.starts_with("Environments") || name.starts_with("BotPowerCalculation")) return false;
        if (name == "Energy.MaxCharges" || count++ % Shares != GetParam()) return false;
        missing += name + " ";
        return true;
    }

    static constexpr int Shares = 8;
    Support::ChangedContent content;
    int count = 0;
    std::string missing, log;

private:
    static End Play(Engine::World& world, const RunRecord& record) {
        const auto runUntil = [&](const std::function<bool()>& reached) {
            for (int frame = 0; frame < 2000 && !reached() && !record.restart; ++frame) world.RunFrame(1.0 / 30);
            return reached();
        };
        const auto click = [&](Engine::Button& button) {
            for (int frame = 0; frame < 30; ++frame) world.RunFrame(1.0 / 30);
            button.Click();
        };
        const auto flies = [&] {
            auto* match = world.FindFirst<Match::MatchControllerClient>();
            return match && match->Status() == Match::MatchStatus::Ongoing;
        };
        const auto readsThatThereIsNone = [&] {
            auto* toast = world.FindFirst<ToastView>();
            auto* text = toast ? toast->Owner().GetInChildren<Engine::Text>() : nullptr;
            return text && text->GetText() == "No battle found";
        };
        if (!runUntil([&] { return world.FindFirst<HangarView>(); })) return End::OnTheWay;
        click(*world.FindFirst<HangarView>()->battleButton->button);
        if (!runUntil([&] { return world.FindFirst<LobbyView>(); })) return End::OnTheWay;
        click(*world.FindFirst<LobbyView>()->startButton->button);
        runUntil([&] { return flies() || readsThatThereIsNone(); });
        return flies() ? End::InTheAir : readsThatThereIsNone() ? End::ReadsThatThereIsNoBattle : End::OnTheWay;
    }
};

TEST_F(ConfigurationTest, TheLobbyExplainsWhyNoBattleCanStart) {
    for (const char* section : {"Environments", "BotPowerCalculation"}) {
        Engine::Json whole;
        content.ChangeSections([&](Engine::Json& sections) {
            if (sections.contains(section)) whole = std::exchange(sections[section], Engine::Json::object());
        });
        EXPECT_EQ(Play(), End::ReadsThatThereIsNoBattle) << section;
        content.ChangeSections([&](Engine::Json& sections) {
            if (sections.contains(section)) sections[section] = whole;
        });
    }
}

TEST_F(ConfigurationTest, TheGameWorksWithoutPartsOfTheLogin) {
    content.Change("client.json", [](Engine::Json& login) {
        for (const char* part : {"new_economy", "consumables", "star_tier"}) login.erase(part);
    });
    EXPECT_EQ(Play(), End::InTheAir);
    EXPECT_THAT(log, Not(HasSubstr("std::")));
}

/// Empties all lists inside of other values. Lists at the top level define what exists, so they stay.
void EmptyLists(Engine::Json& json, int depth = 0) {
    if (!json.is_structured()) return;
    for (auto& [name, member] : json.items()) {
        if (member.is_array() && depth > 0) member = Engine::Json::array();
        EmptyLists(member, depth + 1);
    }
}

TEST_F(ConfigurationTest, TheServerWorksWithEmptyOffers) {
    content.ChangeOffers([](Engine::Json& offers) { EmptyLists(offers); });
    EXPECT_EQ(Play(), End::InTheAir);
    content.Change("daily-login-rewards.json", [](Engine::Json& tracks) { tracks[0].erase("rewardsPerDay"); });
    EXPECT_EQ(Play(), End::InTheAir);
    content.Change("daily-login-rewards.json", [](Engine::Json& tracks) { tracks = Engine::Json::array(); });
    content.ChangeOffers([](Engine::Json& offers) {
        if (!offers.contains("aircrafts")) offers = offers.is_array() ? Engine::Json::array() : Engine::Json::object();
    });
    EXPECT_EQ(Play(), End::InTheAir);
}

TEST_P(ConfigurationTest, TheGameWorksWithoutSections) {
    content.ChangeSections([this](Engine::Json& sections) {
        const Engine::Json whole = sections;
        for (const auto& [section, value] : whole.items()) {
            if (IsInShare(section)) sections.erase(section);
        }
    });
    EXPECT_EQ(Play(), End::InTheAir) << missing;
    EXPECT_THAT(log, Not(HasSubstr("std::"))) << missing;
}

TEST_P(ConfigurationTest, TheGameWorksWithoutMembers) {
    content.ChangeSections([this](Engine::Json& sections) {
        const Engine::Json whole = sections;
        for (const auto& [section, members] : whole.items()) {
            if (!members.is_object()) continue;
            for (const auto& [name, value] : members.items()) {
                if (IsInShare(section + "." + name)) sections[section].erase(name);
            }
        }
    });
    EXPECT_EQ(Play(), End::InTheAir) << missing;
    EXPECT_THAT(log, Not(HasSubstr("std::"))) << missing;
}

INSTANTIATE_TEST_SUITE_P(Shares, ConfigurationTest, testing::Range(0, 8));

}  // namespace
