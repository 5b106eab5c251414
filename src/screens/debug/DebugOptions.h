#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/settings/SettingsViewController.h"

namespace Stratolance {

/// Returns the options that developers can change while the game runs.
std::vector<SettingRowData> DebugConsoleOptions(const ScreenServices& services, IAppDelegate& app);

/// Returns the options with which testers can change the player's account, if the server allows it. The game shows most
/// changes after its next start. Empty without a server.
std::vector<SettingRowData> TesterOptions(const ScreenServices& services, IAppDelegate& app);

/// Shows or hides the whole UI, including the console.
void ShowInterface(bool visible);

/// Returns a row of buttons, each with a name and the action that it runs.
SettingRowData DebugActions(std::string name, std::vector<std::pair<std::string, std::function<void()>>> actions);

/// Fills leaderboards with invented players, to see what long ones look like.
struct MockLeaderboards {
    int players = 50, ownPosition = 1;

    void ShowArena(const ScreenServices& services) const;
    void ShowArmsRace(const ScreenServices& services) const;
};

}  // namespace Stratolance
