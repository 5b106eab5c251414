/*
 * Writes a small game to a temporary folder, starts a world with a localization manager on it and
 * wraps the manager's asynchronous calls so that tests can wait for them. Load initialises a
 * language and runs frames until its texts have arrived; Select does the same for a later change.
 * Restart keeps the files, so a new world finds what the old one stored, but its texts have to be
 * loaded again.
 */
#pragma once

#include <filesystem>

#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "libs/localization/LocalizationManager.h"
#include "support/Await.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"

/// Creates a game with texts of its own, in English, German and Turkish.
struct LocalizationTest : testing::Test {
    const Support::TemporaryFolder folder;
    // Both paths are built from the folder, so it is declared first.
    const std::filesystem::path content = folder / "content", data = folder / "data";
    std::unique_ptr<Engine::World> world;

    LocalizationTest() {
        Write(
            content / "localization/localization_metadata.json",
            R"({"build_time_languages": ["en-US", "de", "tr", "zh-CN"], "dravo_i18n_version": "1.2", "using_keep_file": 0})");
        Write(
            content / "localization/en-US.json",
            R"({"hello": "Hello {0}", "bye": "See you", "braces": "{{x}}", "broken": "{0} {1}", "title": "mini MAP"})");
        // "bye" and "braces" are missing and "broken" has an open brace, which lets tests reach
        // the fallbacks. The listed zh-CN gets no table at all.
        Write(content / "localization/de.json", R"({"hello": "Hallo {0}", "broken": "{0} {", "title": "karte"})");
        Write(content / "localization/tr.json", R"({"title": "istanbul'da"})");
        Restart();
    }

    static void Write(const std::filesystem::path& file, std::string_view text) {
        std::filesystem::create_directories(file.parent_path());
        Engine::ReplaceFile(file, text);
    }

    /// Starts a new run of the game, which hasn't loaded its texts yet.
    void Restart() {
        // Ends the old world before the new one is made; the assignment alone would let both exist
        // for a moment.
        world.reset();
        world = std::make_unique<Engine::World>(Engine::WorldOptions{.content = content, .data = data});
        Engine::Entity::Create("game").Add<Dravo::LocalizationManager>();
    }

    // Asks for the instance each time, because Restart replaces the manager.
    Dravo::LocalizationManager& Manager() { return *Dravo::LocalizationManager::Instance(); }

    void Load(const std::string& language = "en-US") {
        Manager().Initialize(language);
        bool loaded = false;
        Manager().StartLoadLanguageStrings([&] { loaded = true; });
        Support::RunUntil(*world, [&] { return loaded; });
    }
    void Select(const std::string& language) {
        bool selected = false;
        Manager().StartSetPreferredLanguage(language, [&] { selected = true; });
        Support::RunUntil(*world, [&] { return selected; });
    }
};
