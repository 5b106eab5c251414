#pragma once

#include <filesystem>

#include "engine/world/World.h"

/// Schedules a start of this program with --remind for the time when the next reminder is due. Call it when the game
/// ends. isUsual is true if data is this user's default folder, not one chosen with --data.
void PlanReminders(const std::filesystem::path& data, bool isUsual);

/// Shows the reminders that are due, if the game isn't running. A running game shows them itself.
void ShowReminders(const Engine::WorldOptions& options, bool isUsual);
