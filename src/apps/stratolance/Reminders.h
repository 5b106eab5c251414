#pragma once

#include <filesystem>

#include "engine/world/World.h"

/// At the game's end: has the program started again with --remind when a reminder is due. isUsual: the data folder is
/// that of this user, so nobody named it.
void PlanReminders(const std::filesystem::path& data, bool isUsual);

/// Of a game that has ended. One that runs shows its reminders itself.
void ShowReminders(const Engine::WorldOptions& options, bool isUsual);
