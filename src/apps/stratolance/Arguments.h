#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/base/Time.h"
#include "engine/ui/InputScript.h"

/// The options of the command line; Usage() explains them.
struct Arguments {
    bool headless = false;
    bool help = false;
    /// Name of a scene or view to show instead of starting the game.
    std::string scene, view;
    /// Map for scenes that fly over a map. Empty if the scene chooses the map itself.
    std::string map;
    /// Name of the configuration section to print.
    std::string configuration;
    /// Number of frames after which the game quits. 0 if it runs until the player closes it.
    int frames = 0;
    /// File for a picture of the last frame, as PNG or JPEG.
    std::filesystem::path screenshot;
    int width = 1280, height = 720;
    /// False if the size may depend on the screen.
    bool hasSize = false;
    std::filesystem::path content, data;
    bool profile = false;
    /// File from an earlier run with --profile. The program prints a report about it and quits.
    std::filesystem::path profileToReport;
    /// Shows new players the tutorial even in automated runs, such as with --frames or --headless. Other runs always
    /// show it.
    bool tutorial = false;
    /// File that analytics events are written to. Empty if they aren't written anywhere.
    std::filesystem::path events;
    std::optional<uint64_t> seed;
    /// Start date of the game's clock. Only used in runs with a fixed number of frames or a screenshot.
    std::optional<Engine::DateTime> time;
    /// Lets the built-in server use the new economy.
    bool newEconomy = false;
    /// Lets the debug options change the player's account on the built-in server.
    bool testers = false;
    /// Name under which a tester is signed in to social networks. Empty if the game can't sign in to any.
    std::string identity;
    /// Shows all due reminders as desktop notifications and quits, without starting the game.
    bool remind = false;
    /// A stratolance:// link to open, such as an invitation.
    std::string link;
    /// Simulated key presses and clicks.
    Engine::InputScript script;

    static const char* Usage();
    /// Throws std::invalid_argument with a message for the user if an option is unknown or its value is invalid.
    static Arguments Parse(int argc, char** argv);
};
