/*
 * Checks tabs in two uses: a clan screen that creates a panel controller when its tab is first
 * selected, and a TabView that switches between panels which are already there. The layouts are
 * written to a temporary folder before the world is made, so the tests do not depend on the game's
 * own files. Touches go through the interface input at the middle of a tab, and panels write their
 * creation and dismissal into a shared journal.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "libs/logging/EngineLogger.h"
#include "libs/logging/Logger.h"
#include "support/LogLines.h"
#include "support/TemporaryFolder.h"
#include "ui/framework/tabs/AttachableViewTabPresenter.h"
#include "ui/framework/tabs/Tab.h"

using namespace Stratolance;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
using Journal = std::vector<std::string>;

struct PanelView final : AttachableView {
    Engine::Ref<Engine::Text> panelText;
    void Describe(Engine::Fields& fields) override { fields("panelText", panelText); }
};
struct Panel final : AttachableViewControllerImplementation<PanelView> {
    Panel(std::string name, Journal& journal) : name(std::move(name)), journal(journal) {
        // The parameter has been moved from by now, so the name is read from the member.
        journal.push_back("makes " + this->name);
    }
    // Written down after the base class has done its work. The journal is only referred to, so it
    // must outlive the panel.
    void Dismiss() override {
        IAttachableViewController::Dismiss();
        journal.push_back("dismisses " + name);
    }
    std::string name;
    Journal& journal;
};

struct ClanView final : RegularView {
    SettingsTabSubscriber settingsTabSubscriber;
    Engine::Ref<Engine::RectTransform> viewTransform;
    void Describe(Engine::Fields& fields) override {
        // The subscriber describes its own fields, which is how the "settingsTabs" of the layout
        // reach it.
        settingsTabSubscriber.Describe(fields);
        fields("viewTransform", viewTransform);
    }
};
struct Clan final : ViewControllerImplementation<ClanView> {
    // The view already exists here, as the base class has made it, so the presenter can be given
    // the transform that will hold the panels.
    explicit Clan(Journal& journal) : tabPresenter(*this, *view->viewTransform) {
        // The layout also has a "ShopTab", which gets no action here so that a test can select a
        // tab that nothing can create.
        for (const char* tab : {"InfoTab", "WarsTab"}) {
            tabPresenter.AddCreateViewControllerAction(
                tab, [&journal](const std::string& id) { return std::make_unique<Panel>(id, journal); });
        }
    }
    void Present() override {
        // Subscribed first, because the call below selects the first tab and that selection would
        // otherwise be missed.
        subscriptions += view->settingsTabSubscriber.OnTabSelected.Subscribe(
            [this](const std::string& tabId) { tabPresenter.HandleTabSelection(tabId); });
        view->settingsTabSubscriber.SubscribeToTabsSelection(0);
    }
    AttachableViewTabPresenter tabPresenter;
};

/// The rewards of the arena, with a TabView that is described by a layout file.
struct RewardsView final : RegularView {
    Engine::Ref<Tab> milestonesTab, seasonTab;
    Engine::Ref<Engine::Entity> milestonesPanel, seasonPanel;
    Engine::Ref<TabView> tabView;
    void Describe(Engine::Fields& fields) override {
        fields("milestonesTab", milestonesTab)("seasonTab", seasonTab)("milestonesPanel", milestonesPanel);
        fields("seasonPanel", seasonPanel)("tabView", tabView);
    }
};

struct TabsTest : testing::Test {
    const Support::TemporaryFolder content;
    std::unique_ptr<Engine::World> world;
    Journal journal;

    TabsTest() {
        std::filesystem::create_directories(content / "views");
        std::ofstream(content / "views/ClanView.json") << R"({"column": [
            {"field": "settingsTabs", "items": [
                {"text": "Info", "components": [{"type": "Tab", "tabId": "InfoTab"}]},
                {"text": "Wars", "components": [{"type": "Tab", "tabId": "WarsTab"}]},
                {"text": "Shop", "components": [{"type": "Tab", "tabId": "ShopTab"}]}]},
            {"field": "viewTransform", "grow": 1}]})";
        std::ofstream(content / "views/RewardsView.json") << R"({"column": [
            {"row": [{"field": "milestonesTab", "text": "Milestones", "components": [{"type": "Tab", "tabId": "Milestones"}]},
                     {"field": "seasonTab", "components": [{"type": "Tab", "tabId": "Season"}]}]},
            "milestonesPanel", "seasonPanel",
            {"field": "tabView", "components": [{"type": "TabView", "InitialTab": "seasonTab", "Tabs": [
                {"Tab": "milestonesTab", "ContentContainer": "milestonesPanel"},
                {"Tab": "seasonTab", "ContentContainer": "seasonPanel"}]}]}]})";
        world = std::make_unique<Engine::World>(Engine::WorldOptions{.content = content});
        Engine::Screen::Current().SetSize({1280, 720});
        Logger::SetLogger(std::make_shared<Harrowen::Logging::EngineLogger>());
    }
    // Ends the world while the clan, the journal and the folder still exist. Left to the order of
    // the members, the clan would go before the world.
    ~TabsTest() override { world.reset(); }
    Journal Take() { return std::exchange(journal, {}); }

    static Engine::Vector2 MiddleOf(const Tab& tab) {
        auto corners = tab.GetRect().WorldCorners();
        return {(corners[0].x + corners[2].x) / 2, (corners[0].y + corners[2].y) / 2};
    }
    void Touch(std::string_view caption) {
        // This frame lets the layout settle, so the corners of the tab are up to date, and the one
        // at the end handles the click.
        world->RunFrame(0.01);
        for (Tab* tab : world->FindAll<Tab>()) {
            if (tab->Caption() == caption) Engine::InterfaceInput::Current().Click(MiddleOf(*tab));
        }
        world->RunFrame(0.01);
    }
    /// Returns the names of the visible panels.
    std::vector<std::string> Shown() {
        std::vector<std::string> names;
        for (const auto& controller : clan->AttachedViewControllers()) {
            auto& panel = static_cast<Panel&>(*controller);
            // Panels of other tabs stay attached while they are hidden, so being in the list does
            // not mean being visible.
            if (panel.View()->panelText->Owner().ActiveInHierarchy()) names.push_back(panel.name);
        }
        return names;
    }
    std::unique_ptr<Clan> clan;
};

TEST_F(TabsTest, TabsAreCreatedWhenFirstSelected) {
    clan = std::make_unique<Clan>(journal);
    clan->PresentImplementation(false);
    EXPECT_THAT(Take(), ElementsAre("makes InfoTab"));
    world->RunFor(0.6);
    Touch("Wars");
    EXPECT_THAT(Shown(), ElementsAre("WarsTab"));
    Touch("Info");
    Touch("Info");
    EXPECT_THAT(Shown(), ElementsAre("InfoTab"));
    // Only the second panel is new: going back to "Info" shows the kept one, and touching the
    // selected tab again does nothing.
    EXPECT_THAT(Take(), ElementsAre("makes WarsTab"));
    EXPECT_EQ(clan->tabPresenter.GetCurrentViewController(), clan->AttachedViewControllers()[0].get());

    // A tab whose data has changed is created again the next time it is selected.
    clan->tabPresenter.DismissTab("InfoTab");
    EXPECT_THAT(Take(), ElementsAre("dismisses InfoTab"));
    EXPECT_FALSE(clan->tabPresenter.HasCachedViewByTabId("InfoTab"));
    world->RunFrame(0.01);
    EXPECT_EQ(world->FindAll<Engine::Canvas>(true).size(), 2u) << "the tab's widgets are destroyed";
    // "Info" is still the selected tab, so touching it is no change and creates nothing. Going to
    // "Wars" and back selects it anew.
    Touch("Info");
    EXPECT_THAT(Shown(), IsEmpty());
    Touch("Wars");
    Touch("Info");
    EXPECT_THAT(Shown(), ElementsAre("InfoTab"));
    EXPECT_THAT(Take(), ElementsAre("makes InfoTab"));

    clan->tabPresenter.RemakeTab("InfoTab");
    EXPECT_THAT(Shown(), ElementsAre("InfoTab"));
    // A remade tab is created at once only if it is the current one. This one is just dismissed
    // and would be made when it is next selected, so no "makes WarsTab" follows.
    clan->tabPresenter.RemakeTab("WarsTab");
    EXPECT_THAT(Shown(), ElementsAre("InfoTab"));
    EXPECT_THAT(Take(), ElementsAre("dismisses InfoTab", "makes InfoTab", "dismisses WarsTab"));

    auto& log = Support::LogLines::Of(*world);
    Touch("Shop");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("There is not an action to create the tab \"ShopTab\"")));
    // The previous panel is hidden even though there is no new one to show.
    EXPECT_THAT(Shown(), IsEmpty());

    clan->DismissImplementation();
    // The panel of "WarsTab" was dismissed above and never made again, so only one is left to
    // dismiss.
    EXPECT_THAT(Take(), ElementsAre("dismisses InfoTab"));
}

TEST_F(TabsTest, ATabViewSwitchesItsPanels) {
    RewardsView& view = Engine::MakeView<RewardsView>();
    // No controller presents this view, so the test activates it itself.
    view.Owner().SetActive(true);
    // Subscribed before Setup, which reports the initial tab: "Season" is the first entry expected
    // below.
    auto shown = view.tabView->OnTabChanged.Subscribe([&](const std::string& id) { journal.push_back(id); });
    view.tabView->Setup();
    EXPECT_TRUE(view.seasonTab->IsSelected());
    EXPECT_FALSE(view.milestonesPanel->ActiveSelf());
    Touch("Milestones");
    EXPECT_FALSE(view.seasonTab->IsSelected());
    EXPECT_TRUE(view.milestonesPanel->ActiveSelf());
    EXPECT_FALSE(view.seasonPanel->ActiveSelf());
    EXPECT_THAT(Take(), ElementsAre("Season", "Milestones"));

    // Without an initial tab Setup reports no selection.
    view.tabView->InitialTab = nullptr;
    view.tabView->Setup();
    EXPECT_THAT(Take(), IsEmpty());
}

TEST_F(TabsTest, APressedTabLooksSelected) {
    // The old world is ended first, since the assignment alone would build the new one while the
    // old one still exists. The new world reads the game's content, because the temporary folder
    // holds nothing but two layouts.
    world.reset();
    world = std::make_unique<Engine::World>(Engine::WorldOptions{.content = "content"});
    Engine::Screen::Current().SetSize({1280, 720});
    auto& canvas = Engine::Entity::Create("Canvas").Add<Engine::Canvas>();
    Tab& tab = Engine::Entity::Create("Tab", &canvas.Owner()).Add<Tab>();
    auto picture = [&] { return tab.Get<Engine::Image>()->GetPicture().Name(); };
    std::string normal = picture();
    auto push = [&](Engine::PointerEvent::Kind kind) {
        Engine::InterfaceInput::Current().Push({kind, MiddleOf(tab), 0, {}, false});
        world->RunFrame(0.01);
    };
    push(Engine::PointerEvent::Kind::Down);
    std::string pressed = picture();
    EXPECT_NE(pressed, normal);
    // Down and up on the same spot make a full click, yet the tab goes back to its normal picture.
    push(Engine::PointerEvent::Kind::Up);
    EXPECT_EQ(picture(), normal) << "only its view can select it";
    tab.SetIsSelected(true);
    // The selected and the pressed state share one picture.
    EXPECT_EQ(picture(), pressed);
}
}  // namespace
