/*
 * Turns the command line of the game into one Arguments value and holds the help text for it. Each
 * option is registered with a field to fill or a function that converts its value, and a single
 * call then reads the whole line. Nothing is acted upon here: the functions only store what they
 * read, or throw std::invalid_argument for text that can't be used. What isn't an option has to be
 * a link for the game.
 */
#include "apps/stratolance/Arguments.h"

#include <stdexcept>

#include "core/performance/BenchmarkInvoker.h"
#include "engine/base/CommandLine.h"
#include "engine/world/ProgramFolders.h"

namespace {

/// Replaces "~" at the beginning by the player's home folder, because desktops don't do that for the command of an
/// icon. Keeps a folder that is really named "~": earlier versions created it, and it may contain the player's account.
std::filesystem::path ExpandHome(const std::string& folder) {
    // With an error code, exists() returns false instead of throwing when the folder can't be
    // checked. Such a path then counts as missing and is expanded.
    std::error_code ignored;
    const bool isInHome = folder.starts_with("~/") && !std::filesystem::exists(folder, ignored);
    // Only the "~" is cut off, so the slash stays as separator: with the home folder /home/player,
    // "~/saves" becomes "/home/player/saves". A lone "~" or "~name/saves" doesn't begin with "~/"
    // and is kept as it is.
    return isInHome ? Engine::HomeFolder().string() + folder.substr(1) : folder;
}

}  // namespace

// The text isn't derived from the options that Parse registers, so a new option or a changed
// default has to be entered in both places.
const char* Arguments::Usage() {
    return R"(Usage: stratolance [options] [stratolance://…]
  --headless             run without a window and without drawing
  --scene NAME           start with this scene
  --view NAME            show this view with sample texts
  --configuration NAME   print a section of the game's configuration as JSON
  --frames N             quit after N frames
  --screenshot FILE.png  save the last frame as a picture; works without a display
  --size WIDTHxHEIGHT    size of the window or the screenshot (1280x720)
  --press KEY@FRAME      press a key or button in this frame: Escape@30, W@30-90, Mouse/Right@30, Gamepad/South@30
  --click WHAT@FRAME     click on a widget, or on a point from the upper left corner: startButton@30, 640,360@30
  --stick X,Y@FRAME      tilt the gamepad's left or right stick: 0.5,1@30-90, RightStick/0,1@30
  --improvise SEED       click and press keys at random, to find errors that nobody expects
  --content FOLDER       folder with the game's files
  --data FOLDER          folder for settings, saved data and downloads
  --events FILE          write the game's analytics events to this file, one per line
  --profile              show what the time of each frame is spent on, and write it to tessal_readings.bin in the data
                         folder. F12 opens the debug options.
  --benchmark MAP        fly one round over a map, such as archipelago, and print how long the frames took
  --report-profile FILE  print which frames in a file from --profile were slow, and why
  --tutorial             start new players with the tutorial, even with --frames, --headless or --screenshot
  --new-economy          play with the new economy: aircraft cost shards and rise in stars, upgrades arrive at once
  --testers              F12 opens the debug options, including those that change the player's account
  --time DATE            start the clock of a screenshot or a run with --frames at this time: 2026-06-05T18:00:00Z
  --seed N               seed for random numbers, to get the same ones in every run
  --sign-in NAME         sign in to social networks as NAME, to test linked accounts without a real one
  --remind               only show the reminders that are due. The game schedules such starts when it ends.
If the game is already running, a link opens there.
)";
}

Arguments Arguments::Parse(int argc, char** argv) {
    Arguments result;
    // The registered options refer to fields of the result, and the functions capture it by
    // reference. They are therefore used only by the call at the end, while the result still
    // exists here.
    Engine::CommandLine line;
    line.Add("--help", result.help);
    line.Add("-h", result.help);
    line.Add("--headless", result.headless);
    line.Add("--scene", result.scene);
    line.Add("--view", result.view);
    line.Add("--configuration", result.configuration);
    line.Add("--frames", result.frames);
    line.Add("--screenshot", result.screenshot);
    line.Add("--size", [&](const std::string& size) {
        // Tells a size that the player asked for from the default one, even if the numbers are the
        // same.
        result.hasSize = true;
        const size_t cross = size.find('x');
        result.width = Engine::NumberArgument<int>(size.substr(0, cross), "--size");
        // "1920x1080" has its cross at 4, so the width is read from "1920" and the height from the
        // text after position 5. Without a cross, npos + 1 would wrap around to 0 and yield the
        // whole text again, so "1280" would pass as 1280x1280. The height is read from an empty
        // text instead.
        result.height = Engine::NumberArgument<int>(cross == size.npos ? "" : size.substr(cross + 1), "--size");
    });
    line.Add("--press", [&](const std::string& keys) { result.script.Press(keys); });
    line.Add("--click", [&](const std::string& target) { result.script.Click(target); });
    line.Add("--stick", [&](const std::string& tilt) { result.script.Tilt(tilt); });
    line.Add("--improvise", [&](const std::string& seed) {
        result.script.Improvise(Engine::NumberArgument<uint64_t>(seed, "--improvise"));
    });
    line.Add("--content", result.content);
    // Other paths, such as those of --content, --events and --screenshot, are registered without
    // this expansion.
    line.Add("--data", [&](const std::string& folder) { result.data = ExpandHome(folder); });
    line.Add("--events", result.events);
    line.Add("--tutorial", result.tutorial);
    line.Add("--report-profile", result.profileToReport);
    line.Add("--benchmark", [&](const std::string& map) {
        result.scene = "BenchmarkFlight";
        result.map = map;
        // A seed from --seed wins in either order: if it came first, it is kept here, and if it
        // comes later, it replaces the fixed one. Without it, benchmarks use the same random
        // numbers in every run.
        if (!result.seed) result.seed = Stratolance::BenchmarkInvoker::FixedRandomSeed;
    });
    line.Add("--profile", result.profile);
    line.Add("--new-economy", result.newEconomy);
    line.Add("--testers", result.testers);
    line.Add("--time", [&](const std::string& date) {
        result.time = Engine::DateTime::Parse(date);
        // An unreadable date yields an empty result, which would otherwise look as if the option
        // hadn't been given.
        if (!result.time) throw std::invalid_argument("--time needs a date as in 2026-06-05T18:00:00Z");
    });
    line.Add("--seed",
             [&](const std::string& seed) { result.seed = Engine::NumberArgument<uint64_t>(seed, "--seed"); });
    line.Add("--remind", result.remind);
    line.Add("--sign-in", result.identity);
    line.AddOthers([&](const std::string& link) {
        // The check covers only the scheme, so "stratolance:shop" passes even without slashes, and
        // the rest of the link isn't examined here. If several links are given, the last one is
        // kept.
        if (!link.starts_with("stratolance:")) throw std::invalid_argument("Unknown option " + link);
        result.link = link;
    });
    line.Parse(argc, argv);
    return result;
}
