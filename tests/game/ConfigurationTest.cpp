#include <gmock/gmock.h>
#include <unistd.h>

#include "core/preferences/EnvPlayerPrefs.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/world/ProgramFolders.h"
#include "game/RunRecord.h"
#include "match/control/client/MatchControllerClient.h"
#include "screens/hangar/HangarView.h"
#include "screens/lobby/LobbyViewController.h"
#include "support/LogLines.h"

using namespace Stratolance;
using testing::HasSubstr;

namespace {

/// The whole game without a screen, on its own server, whose operator changes the configuration.
class ConfigurationTest : public testing::Test {
protected:
    ConfigurationTest() {
        std::filesystem::create_directories(content);
        const std::filesystem::path whole = Engine::FindContentFolder();
        for (auto& entry : std::filesystem::directory_iterator(whole)) {
            if (entry.path().filename() == "configuration") continue;
            std::filesystem::create_symlink(entry.path(), content / entry.path().filename());
        }
        std::filesystem::copy(whole / "configuration", content / "configuration",
                              std::filesystem::copy_options::recursive);
    }
    ~ConfigurationTest() override { std::filesystem::remove_all(folder); }

    void Change(const std::filesystem::path& name, const std::function<void(Engine::Json& document)>& change) {
        const std::filesystem::path file = content / "configuration" / name;
        Engine::Json document = Engine::ParseJson(Engine::ReadFile(file).value());
        change(document);
        Engine::ReplaceFile(file, Engine::JsonText(document));
    }

    /// From the start by way of hangar and lobby, until he flies or the server has no match for him.
    enum class End { OnTheWay, InTheLobby, InTheAir };
    End Play() {
        Engine::WorldOptions options;
        options.content = content;
        options.waitsForAnswers = true;
        Engine::World world(options);
        Support::LogLines& lines = Support::LogLines::Of(world);
        world.Time().SetWallClock(
            [&world] { return Engine::DateTime(2026, 1, 1).AddSeconds(world.Time().UnscaledNow()); });
        RunRecord record;
        RunRecord::Lend(world, record);
        EnvPlayerPrefs::FinishedOfflineTutorial = true;
        world.GetScenes().Load("StartScene");

        const auto runUntil = [&](const std::function<bool()>& reached) {
            for (int frame = 0; frame < 2000 && !reached() && !record.restart; ++frame) world.RunFrame(1.0 / 30);
            return reached();
        };
        const auto click = [&](Engine::Button& button) {
            for (int frame = 0; frame < 30; ++frame) world.RunFrame(1.0 / 30);
            button.Click();
        };
        const auto isInTheAir = [&] {
            auto* match = world.FindFirst<Match::MatchControllerClient>();
            return match && match->Status() == Match::MatchStatus::Ongoing;
        };
        End end = End::OnTheWay;
        if (runUntil([&] { return world.FindFirst<HangarView>(); })) {
            click(*world.FindFirst<HangarView>()->battleButton->button);
            if (runUntil([&] { return world.FindFirst<LobbyView>(); })) {
                click(*world.FindFirst<LobbyView>()->startButton->button);
                const auto isRefused = [&] {
                    log += Engine::Join(lines.Take(), "\n") + "\n";
                    return log.find("There are no matches") != log.npos;
                };
                runUntil([&] { return isInTheAir() || isRefused(); });
                end = isInTheAir() ? End::InTheAir : world.FindFirst<LobbyView>() ? End::InTheLobby : End::OnTheWay;
            }
        }
        log += Engine::Join(lines.Take(), "\n");
        return end;
    }

    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / ("stratolance_configuration" + std::to_string(getpid()));
    const std::filesystem::path content = folder / "content";
    std::string log;
};

TEST_F(ConfigurationTest, Whole) {
    EXPECT_EQ(Play(), End::InTheAir);
    EXPECT_EQ(log, "");
}

}  // namespace
