#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/settings/SettingsViewController.h"

namespace Stratolance {

/// What developers can switch while the game runs. Nothing of it is saved.
std::vector<SettingRowData> DebugConsoleOptions(const ScreenServices& services, IAppDelegate& app);

/// What testers can change of the player's account, where the server lets them. The game shows most of it after its
/// next start.
std::vector<SettingRowData> TesterOptions(const ScreenServices& services, IAppDelegate& app);

/// All of it. What was hidden with "UI Enabled" comes back.
void ShowInterface(bool visible);

/// A row of buttons; each does something.
SettingRowData DebugActions(std::string name, std::vector<std::pair<std::string, std::function<void()>>> actions);

/// Leaderboards full of pilots who don't exist, to see how long ones look.
struct MockLeaderboards {
    int players = 50, ownPosition = 1;

    void ShowArena(const ScreenServices& services) const;
    void ShowArmsRace(const ScreenServices& services) const;
};

}  // namespace Stratolance
