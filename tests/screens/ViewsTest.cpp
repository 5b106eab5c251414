#include <gmock/gmock.h>

#include "engine/base/JsonFiles.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/text/ContentText.h"
#include "engine/ui/text/Text.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/localization/ui/LocalizationWrapper.h"
#include "support/LogLines.h"

using namespace Engine;
using namespace Stratolance;

namespace {

/// Returns the names of all views that have a layout file.
std::vector<std::string> LaidOutViews() {
    std::vector<std::string> names;
    for (auto& file : JsonFilesIn("content/views")) names.push_back(file.stem());
    return names;
}

/// Returns true if the text is shrunk a lot, cut off, or outside of the screen where the player can't scroll to it.
bool HasNoRoom(const Text& text, Vector2 screen) {
    if (text.Layout().Cut() || text.Layout().FontSize() < 0.8f * text.FontSize()) return true;
    if (text.Owner().GetInParents<ScrollArea>()) return false;
    auto corners = text.GetRect().WorldCorners();
    return std::min(corners[0].x, corners[0].y) < -1 || corners[2].x > screen.x + 1 || corners[2].y > screen.y + 1;
}

}  // namespace

TEST(Views, MatchTheirLayoutFiles) {
    World world({.content = "content"});
    auto& log = Support::LogLines::Of(world);
    for (const std::string& name : LaidOutViews()) {
        if (!ComponentType::Find(name)) {
            ADD_FAILURE() << "there is no view named " << name << ", or RegisterComponents doesn't list it";
            continue;
        }
        MakeView(name);
        EXPECT_THAT(log.Take(), testing::IsEmpty()) << name;
    }
}

TEST(Views, HaveRoomForLongAndRightToLeftLanguages) {
    for (const char* language : {"de", "ar"}) {
        World world({.content = "content"});
        Support::LogLines::Of(world);  // Some views log an error without the match that they belong to.
        SetTextSource([](std::string_view key) { return Dravo::LocalizationManager::GetLocalizedString(key); });
        Entity::Create("Texts").Add<Dravo::LocalizationManager>().SetSelectedLanguage(language);
        LocalizationWrapper::SetPlayerHasChangedLanguage(true);
        LocalizationWrapper::Initialize({});
        for (int i = 0; i < 5; ++i) world.RunFrame(0.02);

        for (const std::string& name : LaidOutViews()) {
            Entity& view = MakeView(name).Owner();
            view.SetActive(true);
            for (Vector2 size : {Vector2{1280, 720}, {2400, 1080}}) {
                Screen::Of(world).SetSize(size);
                world.RunFrame(0.02);
                for (const Text* text : view.GetAllInChildren<Text>()) {
                    if (text->Key().empty()) continue;  // The game sets this text later.
                    EXPECT_FALSE(HasNoRoom(*text, size)) << name << ", " << size.x << ": " << text->GetText();
                }
            }
            view.DestroyNow();
        }
    }
}
