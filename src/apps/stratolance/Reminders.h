#pragma once

#include <filesystem>

#include "engine/world/World.h"

/// Schedules a start of this program with --remind for the time when the next reminder is due. Call it when the game
/// ends. isUsual is true if data is this user's default folder, not one chosen with --data.
void PlanReminders(const std::filesystem::path& data, bool isUsual);

/// Shows the reminders that are due, if the game isn't running. A running game shows them itself. Returns when the
/// player has closed them or the game was started, after a day at the latest. If the player clicks on a reminder, this
/// process becomes the game.
void ShowReminders(const Engine::WorldOptions& options, bool isUsual);
