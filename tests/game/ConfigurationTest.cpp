/*
 * Starts the complete game without a screen on content that was changed or thinned out, and checks
 * that a player can still use it. One fixture plays from the start scene through hangar and lobby
 * into a match, the other presses the hangar's buttons and collects wrong texts and logged errors.
 * Both build a new world for every visit, so the content has to be changed before that call. Log
 * lines are examined too, because a game that goes on running may still have logged an exception.
 */
#include <regex>

#include <gmock/gmock.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/text/Text.h"
#include "game/RunRecord.h"
#include "libs/localization/LocalizationManager.h"
#include "match/control/client/MatchControllerClient.h"
#include "protocol/platform/login/create_account_response.pb.h"
#include "screens/hangar/HangarView.h"
#include "screens/lobby/LobbyViewController.h"
#include "standins/metagame/Metagame.h"
#include "standins/metagame/RichAccount.h"
#include "support/ChangedContent.h"
#include "support/LogLines.h"
#include "support/OperatorChanges.h"
#include "support/TemporaryFolder.h"
#include "ui/framework/overlays/KeyNavigation.h"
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
        // The world lives only for this call, so a test can change the content and play again
        // without anything left over from the previous run.
        Engine::World world({.content = content.folder, .waitsForAnswers = true});
        Support::LogLines& lines = Support::LogLines::Of(world);
        // The date begins at the same moment in each run and follows the world's own unscaled
        // time, so the outcome doesn't depend on the day on which the tests run.
        world.Time().SetWallClock(
            [&world] { return Engine::DateTime(2026, 1, 1).AddSeconds(world.Time().UnscaledNow()); });
        RunRecord record;
        RunRecord::Lend(world, record);
        EnvPlayerPrefs::FinishedOfflineTutorial = true;
        world.GetScenes().Load("StartScene");
        const End end = Play(world, record);
        // The lines are reached through the world, which ends with this function, so they are kept
        // in a member for the test's later checks.
        log = Engine::Join(lines.Take(), "\n");
        return end;
    }

    /// Returns true if this run of the test has to leave the section or member out. Each of the eight runs omits every
    /// eighth one. Battles need the first two sections, and without fuel the lobby shows a question.
    bool IsInShare(const std::string& name) {
        // Returns before the counter moves, so these names take no number. The prefix also matches
        // the members of both sections, which arrive here as "section.member".
        if (name.starts_with("Environments") || name.starts_with("BotPowerCalculation")) return false;
        // The order of the conditions matters: the exempt name is sorted out first, and each other
        // name then takes the next number, whether it is left out or not. So all runs number the
        // names alike. With the parameter 3, the names with the numbers 3, 11, 19 and so on are
        // left out. Needs a TEST_P, because GetParam() has no value in a TEST_F.
        if (name == "Energy.MaxCharges" || count++ % Shares != GetParam()) return false;
        missing += name + " ";
        return true;
    }

    static constexpr int Shares = 8;
    Support::ChangedContent content;
    // GoogleTest makes a new fixture for each test, so the numbering begins at 0 every time.
    int count = 0;
    // `missing` is the message of a failed check and names what was left out in that run.
    std::string missing, log;

private:
    static End Play(Engine::World& world, const RunRecord& record) {
        const auto runUntil = [&](const std::function<bool()>& reached) {
            // Gives up after 2000 frames, about 67 seconds of game time, or as soon as the game
            // asks for a restart. The condition is then evaluated once more, so the result tells
            // what is true at the end and not why the loop stopped.
            for (int frame = 0; frame < 2000 && !reached() && !record.restart; ++frame) world.RunFrame(1.0 / 30);
            return reached();
        };
        const auto click = [&](Engine::Button& button) {
            // Lets one second of game time pass on the new screen before the button is clicked.
            for (int frame = 0; frame < 30; ++frame) world.RunFrame(1.0 / 30);
            button.Click();
        };
        const auto flies = [&] {
            auto* match = world.FindFirst<Match::MatchControllerClient>();
            return match && match->Status() == Match::MatchStatus::Ongoing;
        };
        const auto readsThatThereIsNone = [&] {
            auto* toast = world.FindFirst<ToastView>();
            // Without a toast the text stays null, and the check below then counts as not reached.
            auto* text = toast ? toast->Owner().GetInChildren<Engine::Text>() : nullptr;
            return text && text->GetText() == "NO BATTLE FOUND";
        };
        // A stage that doesn't appear in time ends the play with OnTheWay. The caller can't tell
        // from it whether the hangar or the lobby was missing.
        if (!runUntil([&] { return world.FindFirst<HangarView>(); })) return End::OnTheWay;
        click(*world.FindFirst<HangarView>()->battleButton->button);
        if (!runUntil([&] { return world.FindFirst<LobbyView>(); })) return End::OnTheWay;
        click(*world.FindFirst<LobbyView>()->startButton->button);
        // The result is ignored because both conditions are checked again below. If both held,
        // being in the air would win.
        runUntil([&] { return flies() || readsThatThereIsNone(); });
        return flies() ? End::InTheAir : readsThatThereIsNone() ? End::ReadsThatThereIsNoBattle : End::OnTheWay;
    }
};

TEST_F(ConfigurationTest, TheLobbyExplainsWhyNoBattleCanStart) {
    for (const char* section : {"Environments", "BotPowerCalculation"}) {
        // Keeps the section's value while it is emptied, so that it can be put back and the next
        // round lacks only its own section.
        Engine::Json whole;
        content.ChangeSections([&](Engine::Json& sections) {
            // The test with contains() is needed because operator[] would add the section to an
            // object that doesn't have it.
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
    // Reaching the air isn't enough: a line with "std::" counts as a logged exception.
    EXPECT_THAT(log, Not(HasSubstr("std::")));
}

/// Empties all lists inside of other values. Lists at the top level define what exists, so they stay.
void EmptyLists(Engine::Json& json, int depth = 0) {
    // Plain values have no members, so the recursion ends at them.
    if (!json.is_structured()) return;
    for (auto& [name, member] : json.items()) {
        // The depth is 0 for the direct members of the outermost value. In {"a": [{"b": [1]}]} the
        // list "a" has depth 0 and stays, its element has depth 1, and "b" has depth 2 and becomes
        // empty. The result is {"a": [{"b": []}]}.
        if (member.is_array() && depth > 0) member = Engine::Json::array();
        EmptyLists(member, depth + 1);
    }
}

TEST_F(ConfigurationTest, TheServerWorksWithEmptyOffers) {
    // The steps build on each other, since nothing is restored between them: first the inner lists
    // are empty, then the first reward track also loses a member, and at last there are no tracks
    // and hardly any offers.
    content.ChangeOffers([](Engine::Json& offers) { EmptyLists(offers); });
    EXPECT_EQ(Play(), End::InTheAir);
    content.Change("daily-login-rewards.json", [](Engine::Json& tracks) { tracks[0].erase("rewardsPerDay"); });
    EXPECT_EQ(Play(), End::InTheAir);
    content.Change("daily-login-rewards.json", [](Engine::Json& tracks) { tracks = Engine::Json::array(); });
    content.ChangeOffers([](Engine::Json& offers) {
        // Empties the offers but keeps their kind, list or object, so that the reader still finds
        // the outer form it expects. Content with "aircrafts" stays as it is.
        if (!offers.contains("aircrafts")) offers = offers.is_array() ? Engine::Json::array() : Engine::Json::object();
    });
    EXPECT_EQ(Play(), End::InTheAir);
}

TEST_P(ConfigurationTest, TheGameWorksWithoutSections) {
    content.ChangeSections([this](Engine::Json& sections) {
        // Walks through a copy, because erasing from the object that is being iterated would
        // invalidate the loop's iterator.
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
            // Only objects have members with names. Other sections are passed over and take no
            // number in the count.
            if (!members.is_object()) continue;
            for (const auto& [name, value] : members.items()) {
                // The section is part of the name, so that the exceptions in IsInShare match and
                // the failure message says where the member belongs.
                if (IsInShare(section + "." + name)) sections[section].erase(name);
            }
        }
    });
    EXPECT_EQ(Play(), End::InTheAir) << missing;
    EXPECT_THAT(log, Not(HasSubstr("std::"))) << missing;
}

// The range ends before 8, so the parameters are 0 to 7. It has to agree with Shares: with fewer
// values, some names would never be left out.
INSTANTIATE_TEST_SUITE_P(Shares, ConfigurationTest, testing::Range(0, 8));

/// A rich player opens everything that the hangar offers, after an operator has changed the configuration.
class ChangedPagesTest : public testing::Test {
protected:
    // Prepares the rich player once per test, in a world with the regular content, so the
    // operator's change can't disturb the creation of the account. The files in `saved` are the
    // starting point of each visit.
    ChangedPagesTest() {
        std::filesystem::create_directories(saved);
        Engine::World world({.content = Engine::FindContentFolder()});
        world.Time().SetWallClock([] { return Begin; });
        Local::Metagame metagame(saved / "metagame_server.sqlite");
        std::string id;
        const auto created = metagame.Answer(id, {"metagame.authenticationHandler.createAccount", "", false, {}});
        // The token from the answer goes into auth.json together with the id, so that the game
        // later signs in as this player instead of as a new one.
        const auto account = Protocol::Decode<protos::login::CreateAccountResponse>(created.body).value();
        metagame.Change([&](Local::Request& request) { Local::GiveEverything(request, *request.Find(id)); });
        Engine::ReplaceFile(saved / "auth.json",
                            Engine::JsonText({{"Id", id}, {"SecurityToken", account.security_token()}}));
    }

    /// Returns what is wrong on the pages.
    std::set<std::string> Visit() {
        const std::filesystem::path data = device / "data";
        // Each visit gets a fresh copy of the saved player, so that nothing bought, claimed or
        // opened in an earlier visit carries over.
        std::filesystem::remove_all(data);
        std::filesystem::copy(saved, data);
        Engine::World world({.content = content.folder, .data = data, .waitsForAnswers = true});
        Support::LogLines& lines = Support::LogLines::Of(world);
        // Starts at the same moment at which the account was created, so the player's stored times
        // fit the date of the visit.
        world.Time().SetWallClock([&world] { return Begin.AddSeconds(world.Time().UnscaledNow()); });
        RunRecord record;
        RunRecord::Lend(world, record);
        EnvPlayerPrefs::FinishedOfflineTutorial = true;
        world.GetScenes().Load("StartScene");
        std::set<std::string> problems;
        const auto run = [&](int frames) {
            for (; frames > 0; --frames) world.RunFrame(1.0 / 30);
        };
        // Waits in steps of ten frames, at most 2000 frames or about 67 seconds. Without a hangar
        // there are no pages to check, so the log is the only result.
        for (int i = 0; i < 200 && !world.FindFirst<HangarView>(); ++i) run(10);
        if (!world.FindFirst<HangarView>()) return {"The game doesn't start: " + Engine::Join(lines.Take(), "\n")};
        // The game reports an operator's mistakes when it starts. Only exceptions count there.
        for (const std::string& line : lines.Take()) {
            if (line.find("std::") != line.npos) problems.insert(line);
        }
        run(90);
        const auto buttons = [&] {
            // Buttons are known by their path and not by their pointer, because a page may replace
            // the hangar's objects and leave old pointers dangling. Two buttons with the same path
            // share one entry.
            std::map<std::string, Engine::Button*> found;
            const auto* hangar = world.FindFirst<HangarView>();
            if (!hangar) return found;
            for (auto* button : hangar->Owner().GetAllInChildren<Engine::Button>()) {
                found[button->Owner().Path()] = button;
            }
            return found;
        };
        // The paths are collected once, before the first press. The button itself is searched
        // again each time.
        for (const auto& [path, first] : buttons()) {
            const auto canBePressed = [&, name = path] {
                const auto now = buttons();
                const auto button = now.find(name);
                return button != now.end() && KeyNavigation::CanBePressed(*button->second) ? button->second : nullptr;
            };
            constexpr int MostPages = 3;  // that are open above the hangar
            // Goes back with Escape until the button is within reach. One that still can't be
            // pressed after these attempts is skipped.
            for (int i = 0; i < MostPages && !canBePressed(); ++i) {
                for (bool down : {true, false}) {
                    Engine::Input::Of(world).Queue().Push(Engine::KeyChange{Engine::Key::Escape, down});
                }
                run(30);
            }
            if (Engine::Button* button = canBePressed()) {
                // Clicks at the button's place through the interface input instead of calling its
                // handler, so the click takes the way of a real pointer.
                Engine::InterfaceInput::Of(world).Click(KeyNavigation::CenterOf(*button));
                run(45);
                FindWrongTexts(world, problems);
            }
            // After a request to restart, the remaining buttons would tell nothing useful, so the
            // visit ends with this single problem.
            if (record.restart) return {"A restart after " + path + ": " + Engine::Join(lines.Take(), "\n")};
        }
        // These lines come from the time on the pages, where errors of every kind count, unlike
        // during the start.
        for (const std::string& line : lines.Take()) {
            if (line.starts_with("error") || line.starts_with("fatal")) problems.insert(line);
        }
        return problems;
    }

    /// Adds texts without a translation, and countdowns of more than three years.
    static void FindWrongTexts(Engine::World& world, std::set<std::string>& problems) {
        // The whole text has to match. The alternatives find keys like "party_hint" and
        // "partyHint", day counts with a thousands separator like "1,200 days", and placeholders
        // that weren't filled in, like "{0} left". Ordinary words such as "Play now" match none of
        // them.
        static const std::regex Wrong(R"([a-z]+(_\w+)+|[a-z]+([A-Z][a-z]+)+|.*\d,\d+ days.*|.*\{\d.*)");
        for (const Engine::Text* text : world.FindAll<Engine::Text>()) {
            if (!std::regex_match(text->GetText(), Wrong)) continue;
            if (Dravo::LocalizationManager::ContainsKey(text->GetText())) continue;  // translated when it is drawn
            problems.insert(text->Owner().Path() + ": " + text->GetText());
        }
    }

    static inline const Engine::DateTime Begin{2026, 1, 1};
    // Has to stay above `saved`, because members are initialized in the order of their declaration
    // and `saved` is built from it.
    const Support::TemporaryFolder device;
    const std::filesystem::path saved = device / "saved";
    Support::ChangedContent content;
};

TEST_F(ChangedPagesTest, ShowOnlyWhatThereIs) {
    for (const Support::OperatorChange& change : Support::OperatorChanges::Chosen(1)) {
        content.Change(change.file, change.apply);
        // Uses EXPECT and not ASSERT, so that after a failure the file is still restored and the
        // other changes are tried as well.
        EXPECT_THAT(Visit(), testing::IsEmpty()) << change.name;
        content.Restore(change.file);
    }
}

}  // namespace
