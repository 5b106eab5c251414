/*
 * Checks how a view's described fields become widgets, with or without a JSON layout file that
 * places and styles them. Make writes the file into a temporary content folder, builds the view,
 * activates it and runs a frame, so that the tests can compare texts and pixel areas. The
 * fixture's world shows sample texts; tests that need another start replace the world before they
 * call Make again. Further tests cover translation, mirroring for right-to-left languages,
 * mistakes in files and names that the view doesn't know.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/SampleTexts.h"
#include "engine/ui/Screen.h"
#include "engine/ui/ScrollArea.h"
#include "engine/ui/Style.h"
#include "engine/ui/text/ContentText.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/World.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
// A view used as a field of another view; its own fields are filled as well, which the test sees
// through dailyReward and the clone of rewardTemplate.
struct RewardView final : Component {
    Ref<Image> iconImage;
    Ref<Text> amountText;
    void Describe(Fields& fields) override { fields("iconImage", iconImage)("amountText", amountText); }
};

struct PilotView final : Component {
    Ref<CanvasGroup> group;
    // startButtonText gets no widget of its own: it refers to the label inside startButton.
    Ref<Text> titleText, startButtonText;
    Ref<Button> startButton, closeButton;
    Ref<RewardView> dailyReward, rewardTemplate;
    Ref<Entity> rewardContainer;
    // Without a layout file the list gets three toggles; with one, its length follows the "items".
    std::vector<Ref<Toggle>> tabs;
    float fadeSeconds = 0.5f;
    // The names given here are the ones that layout files use in "field" and "values".
    void Describe(Fields& fields) override {
        fields("group", group)("titleText", titleText)("startButtonText", startButtonText)("startButton", startButton);
        fields("closeButton", closeButton)("dailyReward", dailyReward)("rewardTemplate", rewardTemplate);
        fields("rewardContainer", rewardContainer)("tabs", tabs)("fadeSeconds", fadeSeconds);
    }
};
const RegisterComponents<RewardView, PilotView> registered;

struct MakeViewTest : testing::Test {
    // Declared before the world, so that the world is destroyed first, while its content folder
    // still exists.
    const Support::TemporaryFolder content;
    std::unique_ptr<World> world;

    MakeViewTest() {
        // Opening a file for writing doesn't create missing folders, so Make relies on this one.
        std::filesystem::create_directories(content / "views");
        world = std::make_unique<World>(WorldOptions{.content = content});
        ShowSampleTexts(*world);
    }
    PilotView& Make(const char* file = nullptr) {
        // The temporary stream is closed at the end of this statement, so the file is complete
        // before MakeView reads it. Without a file the view gets its default layout.
        if (file) std::ofstream(content / "views" / "PilotView.json") << file;
        PilotView& view = MakeView<PilotView>();
        EXPECT_FALSE(view.Owner().ActiveSelf()) << "views are inactive until they are presented";
        view.Owner().SetActive(true);
        // Positions are valid only after a layout, so a frame runs before the view is returned.
        world->RunFrame(0.02);
        return view;
    }
    static Rect AreaOf(const Component& widget) {
        // These are screen pixels, unlike the sizes in layout files, which are canvas units.
        auto corners = RectTransform::Of(widget.Owner()).WorldCorners();
        return {corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y};
    }
};

TEST_F(MakeViewTest, CreatesAWidgetForEveryField) {
    PilotView& view = Make();
    EXPECT_EQ(view.titleText->GetText(), "Pilot");
    EXPECT_EQ(view.startButton->Label(), view.startButtonText.Get()) << "startButtonText is the button's own label";
    EXPECT_EQ(view.startButton->Caption(), "Start");
    EXPECT_EQ(view.group->Owner().Parent(), &view.Owner()) << "hiding the canvas doesn't deactivate the view";
    EXPECT_TRUE(view.group->Get<Canvas>());
    EXPECT_EQ(view.dailyReward->amountText->GetText(), "Amount");
    EXPECT_EQ(view.tabs.size(), 3u);

    // The template stays hidden and serves as a pattern; a clone placed in the container is
    // visible.
    Entity& copy = view.rewardTemplate->Owner().Clone(view.rewardContainer.Get());
    EXPECT_FALSE(view.rewardTemplate->Owner().ActiveInHierarchy());
    EXPECT_TRUE(copy.ActiveInHierarchy());
    // References inside the clone point to the clone's own widgets, not to those of the template.
    EXPECT_EQ(copy.Get<RewardView>()->amountText->Owner().GetInParents<RewardView>(), copy.Get<RewardView>());
    world->RunFrame(0.02);

    // All widgets are on the screen and none covers another.
    std::vector<Rect> areas{AreaOf(*view.titleText),   AreaOf(*view.startButton), AreaOf(*view.closeButton),
                            AreaOf(*view.dailyReward), AreaOf(*view.tabs[0]),     AreaOf(*copy.Get<RewardView>())};
    for (size_t i = 0; i < areas.size(); ++i) {
        EXPECT_GE(areas[i].x, 0);
        EXPECT_LE(areas[i].Right(), 1280);
        EXPECT_GT(areas[i].width * areas[i].height, 400);
        // With j below i each pair is compared once and no area with itself.
        for (size_t j = 0; j < i; ++j) EXPECT_FALSE(areas[i].Overlaps(areas[j])) << i << " " << j;
    }
}

TEST_F(MakeViewTest, ShowsNoSampleTextsToPlayers) {
    // The old world has to go first: a plain assignment would create the new one while the old one
    // still exists. The new world isn't told to show sample texts.
    world.reset();
    world = std::make_unique<World>(WorldOptions{.content = content});
    PilotView& view = Make(R"({"column": [
        "titleText", {"field": "startButton", "text": "Start"}, "dailyReward", {"field": "tabs", "items": ["Day", {}]}
    ]})");
    EXPECT_EQ(view.titleText->GetText(), "");
    EXPECT_EQ(view.startButton->Caption(), "Start")
        << "the layout file sets this caption, which happens to equal the sample";
    EXPECT_EQ(view.dailyReward->amountText->GetText(), "");
    EXPECT_EQ(view.tabs[0]->Caption(), "Day");
    // The empty item {} still makes a toggle, but one without a caption.
    EXPECT_EQ(view.tabs[1]->Caption(), "");
    // The file doesn't mention startButtonText, yet the reference is set and leads to the button's
    // label.
    view.startButtonText->SetText("Fly");
    EXPECT_EQ(view.startButton->Caption(), "Fly");
}

TEST_F(MakeViewTest, LayoutFilesPlaceAndStyleWidgets) {
    PilotView& view = Make(R"({
        "look": "popup", "size": [900, 600], "padding": 10, "spacing": 10, "values": {"fadeSeconds": 2}, "column": [
            {"field": "titleText", "text": "Choose", "style": "heading", "size": [0, 60]},
            {"field": "tabs", "items": ["Daily", {"text": "Weekly", "hidden": false}]},
            {"stack": [{"field": "closeButton", "dock": "TopRight", "inset": [5, 5]}], "grow": 1},
            {"row": [{"field": "dailyReward", "hidden": true}, {"field": "startButton", "style": "button-green"}],
             "align": "Center"}
        ], "rest": "hidden"})");
    // The screen is 720 pixels high and the canvas 1080 units, so a unit is two thirds of a pixel.
    float unit = 720 / 1080.0f;
    Rect title = AreaOf(*view.titleText), close = AreaOf(*view.closeButton), start = AreaOf(*view.startButton);
    // Half of the 900 units minus the padding of 10 is 440, measured from the middle of the screen
    // at 640. The top edge follows in the same way from 600 / 2 - 10.
    EXPECT_NEAR(title.x, 640 - 440 * unit, 0.01f);
    EXPECT_NEAR(title.Top(), 360 + 290 * unit, 0.01f);
    EXPECT_NEAR(title.height, 60 * unit, 0.01f);
    // The inset of 5 counts from the padded area: 440 - 5 = 435.
    EXPECT_NEAR(close.Right(), 640 + 435 * unit, 0.01f);
    EXPECT_GT(close.width, 40) << "the widget chooses its own width";
    // The hidden reward takes no room in the row, so the button alone is centred.
    EXPECT_NEAR(start.Center().x, 640, 0.01f);
    // The stack with "grow" takes the spare height and pushes the row down to the lower padding.
    EXPECT_NEAR(start.y, 360 - 290 * unit, 0.01f);
    EXPECT_EQ(view.titleText->GetText(), "Choose");
    EXPECT_EQ(view.startButton->StyleName(), "button-green");
    ASSERT_EQ(view.tabs.size(), 2u);
    EXPECT_EQ(view.tabs[1]->Caption(), "Weekly");
    EXPECT_FALSE(view.dailyReward->Owner().ActiveSelf());
    EXPECT_EQ(view.fadeSeconds, 2);
}

TEST_F(MakeViewTest, LayoutFilesTranslateTextsAndPlaceBoxesOutsideOfColumns) {
    // A text that starts with "@" is a key for this source. Keys other than "go" give "?", which
    // is what the first tab shows below.
    SetTextSource([](std::string_view key) { return key == "go" ? "Los" : "?"; });
    PilotView& view = Make(R"({
        "look": "popup", "size": [900, 600], "column": [
            {"field": "startButton", "text": "@go"},
            {"field": "closeButton", "dock": "TopRight", "inset": [-10, -10], "size": [80, 80]},
            {"field": "startButtonText", "style": "heading"},
            {"field": "rewardContainer", "column": [{"field": "rewardTemplate", "size": [50, 90]}]},
            {"field": "tabs", "items": [
                {"text": "@weekly", "components": [{"type": "Toggle", "isOn": true}]}, "Daily"]}
        ], "rest": "hidden"})");
    EXPECT_EQ(view.startButton->Caption(), "Los");
    SetTextSource([](std::string_view key) { return key == "go" ? "Partez" : "?"; });
    // The clone is made before the texts are read again, to show that it keeps the key and not
    // just the translated text.
    Entity& clone = view.startButton->Owner().Clone();
    ReadTextsAgain();
    EXPECT_EQ(view.startButton->Caption(), "Partez");
    EXPECT_EQ(clone.Get<Button>()->Caption(), "Partez");
    // A caption set by code replaces the key, so reading the texts again leaves it alone.
    view.startButton->SetCaption("Wait");
    ReadTextsAgain();
    EXPECT_EQ(view.startButton->Caption(), "Wait");
    clone.DestroyNow();
    EXPECT_EQ(view.tabs[0]->Caption(), "?");
    // The component entry changed the toggle that the tab already had.
    EXPECT_TRUE(view.tabs[0]->IsOn());
    EXPECT_EQ(view.startButton->Label()->StyleName(), "heading");
    EXPECT_EQ(view.startButton->Label()->Owner().Parent(), &view.startButton->Owner());
    Entity& copy = view.rewardTemplate->Owner().Clone(view.rewardContainer.Get());
    world->RunFrame(0.02);
    EXPECT_EQ(RectTransform::Of(copy).Height(), 90);
    // The copy sits between the start button and the tabs, so it has to be gone before their
    // distance is measured.
    copy.DestroyNow();
    world->RunFrame(0.02);
    float unit = 720 / 1080.0f;
    // A negative inset moves the docked button outwards: 450 + 10 = 460 units from the middle.
    EXPECT_NEAR(AreaOf(*view.closeButton).Right(), 640 + 460 * unit, 0.01f);
    EXPECT_NEAR(AreaOf(*view.startButton).Top() - AreaOf(*view.tabs[0]).Top(), (88 + 16) * unit, 0.01f)
        << "startButtonText belongs to the button and takes no room in the column";
}

TEST_F(MakeViewTest, RightToLeftLanguagesMirrorViews) {
    /// Returns the areas of the title, the button behind it and the button in the corner.
    auto areas = [&](const char* language, const std::string& first) {
        // Each call starts with a new world, and the language is set before the view is made,
        // because the view is mirrored while it is built or laid out.
        world.reset();
        world = std::make_unique<World>(WorldOptions{.content = content});
        Fonts::Current().SetLanguage(language);
        // The padding of 40 is on one side only, so a view that mirrored its widgets but not its
        // padding would fail the comparison below.
        const PilotView& view = Make((first + R"("size": [1000, 600], "padding": [0, 0, 40, 0], "column": [
            {"row": ["titleText", {"field": "startButton", "size": [300, 80]}]},
            {"size": [0, 200], "stack": [
                {"field": "closeButton", "dock": "TopRight", "inset": [20, 0], "size": [80, 80]}]}
        ], "rest": "hidden"})")
                                         .c_str());
        // The title is aligned to the right only for "ar" without the "mirrored" entry, that is
        // when the file starts with a bare brace.
        EXPECT_EQ(view.titleText->Align() == Side::Right, *language == 'a' && first == "{");
        return std::vector{AreaOf(*view.titleText), AreaOf(*view.startButton), AreaOf(*view.closeButton)};
    };
    const std::vector<Rect> plain = areas("de", "{"), mirrored = areas("ar", "{"),
                            kept = areas("ar", R"({"mirrored": false, )");
    // Makes sure that the plain order is title, then button; otherwise the mirrored comparison
    // would say little.
    EXPECT_LT(plain[0].x, plain[1].x);
    for (size_t i = 0; i < plain.size(); ++i) {
        // Mirroring swaps the edges: a widget that starts at pixel 100 then ends at 1280 - 100 =
        // 1180.
        EXPECT_NEAR(mirrored[i].Right(), 1280 - plain[i].x, 0.01f);
        EXPECT_NEAR(kept[i].x, plain[i].x, 0.01f);
    }
}

TEST_F(MakeViewTest, MistakesInLayoutFilesAreLoggedAndTheViewStillWorks) {
    auto& log = Support::LogLines::Of(*world);
    PilotView& view = Make(R"({"column": [
        {"field": "titleText",
         "colour": "red", "size": [1, 2],
         "components": ["CanvasGroup", {"type": "CanvasGroup", "alhpa": 0.5}]},
        {"field": "group", "column": ["closeButton"]},
        {"field": "titleTxet"}
    ]})");
    // The numbers are lines of the layout file, counted from its opening brace. Take also empties
    // the log, so the later check sees only new messages.
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("views/PilotView.json:3: there is no property \"colour\""),
                                        HasSubstr("views/PilotView.json:4: there is no property \"alhpa\""),
                                        HasSubstr("views/PilotView.json:5: group is the view itself"),
                                        HasSubstr("views/PilotView.json:6: the view has no field titleTxet")));
    // The file doesn't place this button, but the view has it all the same.
    EXPECT_TRUE(view.startButton);
    // A view that doesn't exist at all is an error for the caller, not a line in the log.
    EXPECT_THROW(MakeView("NoSuchView"), std::runtime_error);

    // "top" may appear in both "sky" and "sea"; only the repetition within "sea" is reported.
    std::ofstream(content / "Colors.json") << R"({"sky": {"top": 1, "low": 2}, "sea": {"top": 3, "top": 4}})";
    ContentJson("Colors");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Colors.json: the name \"top\" comes twice")));
}

TEST_F(MakeViewTest, WhatOnlyANewerProgramKnowsDoesntMoveTheOtherWidgets) {
    auto areas = [&](const char* file) {
        world.reset();
        world = std::make_unique<World>(WorldOptions{.content = content});
        const PilotView& view = Make(file);
        // The value for fadeSeconds arrives even when it follows a value that can't be used.
        EXPECT_EQ(view.fadeSeconds, 2);
        return std::vector{AreaOf(*view.titleText), AreaOf(*view.closeButton), AreaOf(*view.startButton)};
    };
    // The unknown label leaves no gap, the unknown panel still lays out its row, and the unknown
    // component is ignored, so both files give equal areas.
    EXPECT_EQ(areas(R"({"column": [
                  "titleText",
                  {"field": "newLabel", "size": [300, 80], "text": "New"},
                  {"field": "newPanel", "row": ["closeButton"]},
                  {"field": "startButton", "size": [300, 80], "components": ["NewEffect"]}
              ], "values": {"titleText": "newLabel", "fadeSeconds": 2}, "rest": "hidden"})"),
              areas(R"({"column": [
                  "titleText", {"row": ["closeButton"]}, {"field": "startButton", "size": [300, 80]}
              ], "values": {"fadeSeconds": 2}, "rest": "hidden"})"));
}

TEST_F(MakeViewTest, PicturesOfTheLayoutLetClicksThrough) {
    PilotView& view = Make(R"({"stack": [
        {"field": "startButton", "size": [600, 600]}, {"picture": "icon", "size": [200, 200]}
    ]})");
    world->RunFrame(0.02);
    // The picture comes later in the stack and covers the middle of the button, which is where
    // this point lies.
    Entity* hit = InterfaceRaycaster::Top({Screen::Current().Width() / 2.0f, Screen::Current().Height() / 2.0f});
    ASSERT_TRUE(hit);
    // The hit may be a part of the button, such as its label, so the button is looked up among the
    // parents.
    EXPECT_EQ(hit->GetInParents<Button>(), view.startButton.Get());
}

TEST(CaptionTest, FieldNamesBecomeReadableCaptions) {
    EXPECT_EQ(CaptionOf("restartButton"), "Restart");
    EXPECT_EQ(CaptionOf("lapTimeText"), "Lap time");
    // The underscore and both endings are removed, one after the other.
    EXPECT_EQ(CaptionOf("_oneButtonComponent"), "One");
    // An ending that is the whole name stays, or the caption would be empty.
    EXPECT_EQ(CaptionOf("text"), "Text");
    EXPECT_EQ(CaptionOf("IAPOffers"), "IAPOffers");
}
}  // namespace
