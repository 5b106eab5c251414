// Fuzzes web pages, as they are used for news, help and popups: lays them out and clicks through them.
#include <stdexcept>

#include "engine/world/World.h"
#include "fuzz/Stranger.h"
#include "libs/html/Screen.h"
#include "platform/services/popups/page/PageReader.h"

namespace {

void ShowPage(const std::string& html) {
    try {
        Html::Screen screen(html);
        screen.Painted();
        screen.Drag({5, 5}, {350, 250});
        screen.container.SelectedHtml();
        screen.container.SelectAll(screen);
        screen.container.CopySelection();
        screen.container.GetLinks();
        screen.container.SetMaxSize({80, 300});
        screen.container.PerformLayout();
        screen.Painted();
    } catch (const std::length_error&) {  // the page exceeds the limits for layout
    }
}

void ShowPopup(const std::string& html) {
    using namespace Harrowen::Platform;
    static const PlatformLogger logger(PlatformThreading(), {}, [] { return LogIdentity(); });
    try {
        Popups::PageReader(logger, {800, 400}, 5).ParseHtml(html);
    } catch (const std::runtime_error&) {
    } catch (const std::logic_error&) {  // the page can't be displayed
    }
}

}  // namespace

void Read(std::string_view bytes) {
    static const Engine::World world({.content = "content"});
    ShowPage(std::string(bytes));
    ShowPopup(std::string(bytes));
}
