#include "apps/stratolance/Arguments.h"

#include <stdexcept>
#include <string_view>

#include "core/performance/BenchmarkInvoker.h"
#include "engine/base/NumberArgument.h"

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
    for (int i = 1; i < argc; ++i) {
        std::string_view option = argv[i];
        auto value = [&]() -> std::string_view {
            if (i + 1 >= argc) throw std::invalid_argument(std::string(option) + " needs a value");
            return argv[++i];
        };
        if (option == "--headless") {
            result.headless = true;
        } else if (option == "--help" || option == "-h") {
            result.help = true;
        } else if (option == "--scene") {
            result.scene = value();
        } else if (option == "--view") {
            result.view = value();
        } else if (option == "--configuration") {
            result.configuration = value();
        } else if (option == "--frames") {
            result.frames = Engine::NumberArgument<int>(value(), option);
        } else if (option == "--screenshot") {
            result.screenshot = value();
        } else if (option == "--size") {
            result.hasSize = true;
            std::string_view size = value();
            size_t cross = size.find('x');
            result.width = Engine::NumberArgument<int>(size.substr(0, cross), option);
            result.height = Engine::NumberArgument<int>(cross == size.npos ? "" : size.substr(cross + 1), option);
        } else if (option == "--press") {
            result.script.Press(value());
        } else if (option == "--click") {
            result.script.Click(value());
        } else if (option == "--stick") {
            result.script.Tilt(value());
        } else if (option == "--improvise") {
            result.script.Improvise(Engine::NumberArgument<uint64_t>(value(), option));
        } else if (option == "--content") {
            result.content = value();
        } else if (option == "--data") {
            result.data = value();
        } else if (option == "--events") {
            result.events = value();
        } else if (option == "--tutorial") {
            result.tutorial = true;
        } else if (option == "--report-profile") {
            result.profileToReport = value();
        } else if (option == "--benchmark") {
            result.scene = "BenchmarkFlight";
            result.map = value();
            if (!result.seed) result.seed = Stratolance::BenchmarkInvoker::FixedRandomSeed;
        } else if (option == "--profile") {
            result.profile = true;
        } else if (option == "--new-economy") {
            result.serverProfile = "new-economy";
        } else if (option == "--testers") {
            result.testers = true;
        } else if (option == "--time") {
            result.time = Engine::DateTime::Parse(value());
            if (!result.time) throw std::invalid_argument("--time needs a date as in 2026-06-05T18:00:00Z");
        } else if (option == "--seed") {
            result.seed = Engine::NumberArgument<uint64_t>(value(), option);
        } else if (option == "--remind") {
            result.remind = true;
        } else if (option == "--sign-in") {
            result.identity = value();
        } else if (option.starts_with("stratolance:")) {
            result.link = option;
        } else {
            throw std::invalid_argument("Unknown option " + std::string(option));
        }
    }
    return result;
}
