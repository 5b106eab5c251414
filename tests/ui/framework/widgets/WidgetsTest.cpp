/*
 * Tests single widgets inside a running world. Most tests call Make, which builds a host view from
 * content, activates it and runs a frame, and then drive the widget through its setters, simulated
 * input or elapsed time. Results are mostly read back from the texts, pictures and materials found
 * below the widget. Tests whose fields must be set before the widget starts activate it themselves
 * instead of calling Make.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "data/game/GameUtils.h"
#include "data/game/TipsCollection.h"
#include "data/match/ControllerInputData.h"
#include "data/progress/RankData.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/Screen.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/logging/EngineLogger.h"
#include "libs/logging/Logger.h"
#include "support/LogLines.h"
#include "ui/framework/widgets/BadgeView.h"
#include "ui/framework/widgets/Bubbles.h"
#include "ui/framework/widgets/ControllerBasedImage.h"
#include "ui/framework/widgets/LocalizedImage.h"
#include "ui/framework/widgets/MaterialAnimations.h"
#include "ui/framework/widgets/OptionsWidget.h"
#include "ui/framework/widgets/PlayerNameView.h"
#include "ui/framework/widgets/TipsView.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
/// A screen with one widget, created as in the game's content.
template <class T>
struct Host final : Engine::Component {
    Engine::Ref<T> widget;
    // Content refers to the widget by this field name, which also appears in brackets in the
    // badge's log line.
    void Describe(Engine::Fields& fields) override { fields("widget", widget); }
};

struct WidgetsTest : testing::Test {
    WidgetsTest() { Engine::Screen::Current().SetSize({1280, 720}); }

    // Returns a widget that has already been active for one frame, so fields read from JSON
    // afterwards affect only later calls on it.
    template <class T>
    T& Make() {
        Host<T>& host = Engine::MakeView<Host<T>>();
        host.Owner().SetActive(true);
        world.RunFrame(0.01);
        return *host.widget;
    }
    /// Fills the component's fields from JSON, as content files do.
    static void Read(const char* json, Engine::Component& component) {
        Engine::JsonReader().ReadObject(Engine::ParseJson(json),
                                        [&](Engine::Fields& fields) { component.Describe(fields); });
    }
    /// Returns the widget's text with this number, counting only texts that aren't empty.
    static std::string TextOf(const Engine::Component& widget, int number = 0) {
        for (auto* text : widget.Owner().GetAllInChildren<Engine::Text>()) {
            // The number is decremented only for texts that aren't empty, because && stops early.
            // With number 1 the first such text is skipped and the second returned.
            if (!text->GetText().empty() && number-- == 0) return text->GetText();
        }
        return "(nothing)";
    }

    Engine::World world{{.content = "content"}};
};

TEST_F(WidgetsTest, BadgesShowSmallNumbers) {
    auto& badge = Make<BadgeView>();
    EXPECT_FALSE(badge.Owner().ActiveSelf()) << "the badge is hidden until it has a number";
    // 99 is the last amount written out, and from 100 on the text stays "99+". Zero leaves no text
    // to find.
    for (auto [amount, text] : {std::pair{1, "1"}, {99, "99"}, {100, "99+"}, {250, "99+"}, {0, "(nothing)"}}) {
        badge.SetBadgeNumber(amount);
        EXPECT_EQ(TextOf(badge), text);
    }
    Read(R"({"hideNumber": true})", badge);
    badge.SetBadgeNumber(3);
    EXPECT_EQ(TextOf(badge), "!");

    // The widget registers itself with the badge system.
    BadgeSystem::Create();
    // The badge system and the logger are set up before the second badge is made, because it
    // registers while Make runs. The first badge was created without a badge system.
    Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    auto& log = Support::LogLines::Of(world);
    Make<BadgeView>();
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("Untyped Badge [widget]")));
}

TEST_F(WidgetsTest, OptionsAreSelectedByArrows) {
    auto& widget = Make<OptionsWidget>();
    std::vector<int> chosen;
    // Clicks the centre of an arrow, taken as the midpoint of two opposite corners, and runs a
    // frame to process the input. Button 0 goes back and button 1 goes forward.
    auto touch = [&](bool next) {
        auto corners = widget.Owner().GetAllInChildren<Engine::Button>()[next ? 1 : 0]->GetRect().WorldCorners();
        Engine::InterfaceInput::Current().Click({(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2});
        world.RunFrame(0.01);
    };
    OptionsWidgetData data{{"Low", "Medium", "High"}, false, [&](int index) { chosen.push_back(index); }};
    widget.SetupWithData(data, 1);
    EXPECT_EQ(TextOf(widget), "Medium");
    // Starting at 1, the first touch selects 2 and the second changes nothing. Of the three
    // touches back, two select 1 and 0 and the last is ignored, so the callback sees 2, 1, 0.
    touch(true);
    touch(true);
    EXPECT_EQ(TextOf(widget), "High");
    for (int i = 0; i < 3; ++i) touch(false);
    EXPECT_EQ(widget.SelectedIndex(), 0);
    EXPECT_THAT(std::exchange(chosen, {}), ElementsAre(2, 1, 0)) << "the selection stops at both ends";

    data.isCyclic = true;
    widget.SetupWithData(data, 0);
    // In a cyclic widget, going back from 0 wraps to 2, and going forward from there wraps to 0.
    touch(false);
    touch(true);
    EXPECT_THAT(std::exchange(chosen, {}), ElementsAre(2, 0));
    // Selecting from code does not call the callback. Indexes 3 and -1 lie outside the three
    // options and leave the selection at 1, even though the widget is cyclic.
    widget.SetSelectedIndex(1);
    widget.SetSelectedIndex(3);
    widget.SetSelectedIndex(-1);
    EXPECT_EQ(TextOf(widget), "Medium");
    EXPECT_THAT(chosen, IsEmpty());
}

TEST_F(WidgetsTest, PlayerNamesShowClubClanFlagAndRank) {
    GameUtils::InitializeUtils(true);
    auto& view = Make<PlayerNameView>();
    // A part counts as shown when the search below the view lists a rectangle with its name.
    auto shown = [&](std::string_view name) {
        for (auto* rect : view.Owner().GetAllInChildren<Engine::RectTransform>()) {
            if (rect->Name() == name) return true;
        }
        return false;
    };
    view.Setup("<b>Bob", true, "[ACE]", "Flags/BR", "Ranks/CPT");
    std::string text = TextOf(view);
    EXPECT_THAT(text, HasSubstr("icon-ace-club-gold"));
    EXPECT_THAT(text, HasSubstr("<color=#FFF6A7>[ACE]</color> "));
    EXPECT_EQ(text.find("<b>"), text.npos) << "tags in a player's name are removed";
    EXPECT_TRUE(shown("flagImage") && shown("rankImage"));
    EXPECT_FALSE(shown("rankNameText"));
    // These fields take precedence over the arguments: the next call still passes the club flag
    // and the tag, yet only the bare name remains.
    Read(R"({"hideClanTag": true, "hideDivAduz": true})", view);
    // Empty flag and rank paths must also take away the pictures left by the previous call.
    view.Setup("Bob", true, "[ACE]", {}, {});
    EXPECT_EQ(TextOf(view), "Bob");
    EXPECT_FALSE(shown("flagImage") || shown("rankImage"));

    Rank rank{.abbreviation = "CPT", .gradeNumber = 2};
    view.SetupRankWithBadge(&rank);
    // The rank is the second text that isn't empty, hence number 1.
    EXPECT_EQ(TextOf(view, 1), "<sprite name=\"CPT\"> <color=#FFFFFF7F>" + rank.AbbreviationDisplay() + "</color>");
    view.SetupRankWithBadge(nullptr);
    EXPECT_FALSE(shown("rankNameText"));
}

TEST_F(WidgetsTest, ButtonPicturesMatchTheGamepad) {
    // Settings and the input manager are prepared before the widget is created, so that it starts
    // with controller support on.
    Settings::ControllerSupportOn = true;
    Settings::DisplayButtonsDuringGameplay = true;
    ControllerInputData configuration;
    configuration.Load({.enabled = true});
    ControllerInputManager::Initialize(configuration);
    auto& image = Make<ControllerBasedImage>();
    // A disabled image counts as no picture, even if it still holds the one from an earlier
    // gamepad.
    auto picture = [&] {
        auto shown = image.Get<Engine::Image>();
        return shown->Enabled() ? shown->GetPicture().Name() : "";
    };
    // Events go through the world's input queue, as from a real device. The 2.1 seconds leave time
    // for the change to reach the widget.
    auto plug = [&](Engine::InputEvent event) {
        Engine::Input::Of(world).Queue().Push(std::move(event));
        world.RunFor(2.1);
    };
    EXPECT_EQ(picture(), "");
    plug(Engine::GamepadAdded{{.id = 1, .family = Engine::GamepadFamily::Playstation}});
    EXPECT_EQ(picture(), "gamepad-Playstation-South");
    plug(Engine::GamepadRemoved{1});
    EXPECT_EQ(picture(), "");
    Settings::DisplayButtonsDuringGameplay = false;
    plug(Engine::GamepadAdded{{.id = 2, .family = Engine::GamepadFamily::Xbox}});
    EXPECT_EQ(picture(), "") << "the player has switched the symbols off";
    Settings::DisplayButtonsDuringGameplay = true;
    // Switching the component off and on makes it read the setting again. No frame runs before the
    // check, so the picture must change at once.
    image.SetEnabled(false);
    image.SetEnabled(true);
    EXPECT_EQ(picture(), "gamepad-Xbox-South");
}

TEST_F(WidgetsTest, PicturesMatchTheLanguage) {
    auto& texts = Engine::Entity::Create("Texts").Add<LocalizationManager>();
    for (auto [language, picture] : {std::pair{"de", "logo-de"}, {"en-US", "logo"}}) {
        texts.Initialize(language);
        Engine::Entity& entity = Engine::Entity::Create("Logo");
        // The entity stays inactive until the fields are read, so the component has its sprites
        // when activation makes it choose one.
        entity.SetActive(false);
        Read(R"({"defaultSprite": "logo", "localizedSprites": {"German": "logo-de"}})", entity.Add<LocalizedImage>());
        entity.SetActive(true);
        // "de" finds the entry under "German". "en-US" has no entry and falls back to the default
        // sprite.
        EXPECT_EQ(entity.Get<Engine::Image>()->GetPicture().Name(), picture);
    }
}

TEST_F(WidgetsTest, TipsChangeAfterEightSeconds) {
    TipsCollection tips;
    Engine::ReadJson(Engine::ParseJson(R"({"tips": ["one", "two"]})"), tips);
    tips.Initialize();
    auto& view = Make<TipsView>();
    view.SetTips(tips);
    std::string first = TextOf(view);
    // Either tip may come first, so the test remembers which one it got.
    EXPECT_TRUE(first == "commanders_tip one" || first == "commanders_tip two") << first;
    world.RunFor(7.9);
    EXPECT_EQ(TextOf(view), first);
    // This brings the total to 8.1 seconds, just past the change. With two tips, a different text
    // means the other one, so the same tip must not be drawn twice in a row.
    world.RunFor(0.2);
    EXPECT_NE(TextOf(view), first);
}

TEST_F(WidgetsTest, ButtonsAreHighlightedOnRequest) {
    auto& highlight = Make<ButtonHighlight>();
    // The highlight stays hidden although its host is active, so callers have to activate it
    // themselves.
    EXPECT_FALSE(highlight.Owner().ActiveInHierarchy());
    highlight.SetActive(true);
    highlight.Setup("Tap here!");
    EXPECT_EQ(TextOf(highlight), "Tap here!");
    highlight.Setup("");
    EXPECT_EQ(TextOf(highlight), "(nothing)") << "only the frame is left";
}

TEST_F(WidgetsTest, EachPictureGetsAMaterialOfItsOwn) {
    // Make can't be used here, because it activates the host before the fields could be read. The
    // material and its threshold must be in place when the animation starts.
    auto make = [&](const char* json) {
        auto& host = Engine::MakeView<Host<UIDissolveMaterialAnimation>>();
        Read(R"({"uiUnlitMaterial": {"shader": "Interface"}})", *host.widget);
        Read(json, *host.widget);
        host.Owner().SetActive(true);
        world.RunFrame(0.01);
        for (auto* image : host.widget->Owner().template GetAllInChildren<Engine::Image>()) {
            // Takes the first image that has a material, since others below the widget may have
            // none.
            if (image->GetMaterial()) return image->GetMaterial();
        }
        throw std::runtime_error("no picture has a material");
    };
    auto first = make(R"({"dissolveThreshold": 0.3})"), second = make(R"({"dissolveThreshold": 0.6})");
    // Both values are checked after both widgets exist. With a shared material the second
    // threshold would replace the first, and this would read 0.6.
    EXPECT_EQ(first->GetFloat("_DissolveThreshold"), 0.3f);
    EXPECT_EQ(second->GetFloat("_DissolveThreshold"), 0.6f);
}
}  // namespace
