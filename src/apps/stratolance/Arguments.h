#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/base/Time.h"
#include "engine/ui/InputScript.h"

/// What the command line asks for.
struct Arguments {
    bool headless = false;
    bool help = false;
    /// Instead of the game's start.
    std::string scene, view;
    /// For scenes that fly over one; empty: their own.
    std::string map;
    /// A section of the game's configuration to print.
    std::string configuration;
    /// Quits after so many; 0 means never.
    int frames = 0;
    /// Of the last frame, as PNG or JPEG.
    std::filesystem::path screenshot;
    int width = 1280, height = 720;
    std::filesystem::path content, data;
    bool profile = false;
    /// One that was written earlier, to be explained.
    std::filesystem::path profileToReport;
    /// Who has never flown learns it first. A game in a window does so anyway.
    bool tutorial = false;
    /// Where the analytics events go; empty: nowhere.
    std::filesystem::path events;
    std::optional<uint64_t> seed;
    /// At which counted frames begin.
    std::optional<Engine::DateTime> time;
    /// Of the server that the game brings with it.
    std::string serverProfile;
    /// It lets the debug options change the player's account.
    bool testers = false;
    /// Who the player is at other services, for testers; empty: nobody, and they can't be reached.
    std::string identity;
    /// Only shows on the desktop what is due while nobody plays.
    bool remind = false;
    /// Of the game's own scheme, such as an invitation.
    std::string link;
    /// Played by nobody.
    Engine::InputScript script;

    static const char* Usage();
    /// Throws std::invalid_argument with a sentence for the user.
    static Arguments Parse(int argc, char** argv);
};
