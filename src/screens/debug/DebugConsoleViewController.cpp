/*
 * Shows rows of debug options and, for each section of the remote configuration, a tab with its
 * JSON. Present builds the rows, then adds a cache and a tab for each section; the two lists grow
 * together, so one index selects in both. Select shows the start of the text, and CopySelected
 * copies all of it.
 */
#include "screens/debug/DebugConsoleViewController.h"

#include <algorithm>
#include <iterator>

#include "data/RemoteConfigCollection.h"
#include "engine/device/Device.h"

namespace Stratolance {
namespace {
// Exists for its constructor, which registers the view's component before main runs.
const Engine::RegisterComponents<DebugConsoleView> registered;
}  // namespace

ConfigurationCache::ConfigurationCache(RemoteConfigurableData<void>& section)
    : IGameCache(section.Key()), section(section) {}

std::string ConfigurationCache::Serialize() const {
    return section.ToJson().dump(2);
}
void ConfigurationCache::Deserialize(const std::string& text) {
    // The section is held by reference, so loading changes the live configuration and not a copy.
    section.Load(section.ReadRecord(Engine::ParseJson(text)));
}
Match::IGameCache::RawObject ConfigurationCache::GetRawObject() {
    return {&section, section.ConfigMetadata().schema};
}

// DebugConsoleView

void DebugConsoleView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("saveToClipboardButton", saveToClipboardButton)("serializedText",
                                                                                       serializedText);
    fields("optionHolder", optionHolder)("optionTemplate", optionTemplate)("tabsContainer", tabsContainer);
    fields("tabTemplate", tabTemplate);
}

void DebugConsoleView::ShowOptions(std::vector<SettingRowData> rows) {
    for (SettingRowData& data : rows) {
        SettingRow& row = AddRow(*optionTemplate, *optionHolder);
        // Wraps the row's own callback so that all rows refresh after a choice, because one option
        // can affect what another displays. The original is moved into the wrapper before the
        // wrapper takes its place.
        data.choose = [this, choose = std::move(data.choose)](int option) {
            choose(option);
            RefreshOptions();
        };
        row.Setup(std::move(data));
        options.emplace_back(&row);
    }
}

void DebugConsoleView::RefreshOptions() {
    for (auto& row : options) row->Refresh();
}

Tab& DebugConsoleView::AddTab(const std::string& text) {
    Tab& tab = AddRow(*tabTemplate, *tabsContainer);
    tab.SetCaption(text);
    return tab;
}

// DebugConsoleViewController

void DebugConsoleViewController::Present() {
    std::vector<SettingRowData> options = DebugConsoleOptions(*this, app);
    std::ranges::move(TesterOptions(*this, app), std::back_inserter(options));
    view->ShowOptions(std::move(options));
    CloseOnClick({view->closeButton});
    for (IRemoteConfigurable* one : configs.RemoteConfigurables()) {
        auto* section = dynamic_cast<RemoteConfigurableData<void>*>(one);
        // Entries of other types can't be shown as a section, so they get no tab. That is why the
        // index comes from gameCaches and not from this loop.
        if (!section) continue;
        const size_t index = gameCaches.size();
        gameCaches.push_back(std::make_unique<ConfigurationCache>(*section));
        tabs.push_back(&view->AddTab(section->Key()));
        subscriptions += tabs.back()->OnClick.Subscribe([this, index](Tab&) { Select(index); });
    }
    // Select and CopySelected index gameCaches, so neither may be reachable without sections.
    if (gameCaches.empty()) return;
    Select(0);
    subscriptions += view->saveToClipboardButton->OnClick.Subscribe([this] { CopySelected(); });
}

void DebugConsoleViewController::Select(size_t index) {
    constexpr size_t PreviewLength = 4000;  // longer texts take too long to lay out
    selected = index;
    for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->SetIsSelected(i == index);
    // A text of 5000 bytes is cut to 4000; one of 3000 is shown whole.
    view->ShowSerialized(gameCaches[index]->Serialize().substr(0, PreviewLength));
}

void DebugConsoleViewController::CopySelected() const {
    // Serialized again instead of taken from the view, which may hold a shortened text.
    Engine::Device::Current().CopyText(gameCaches[selected]->Serialize());
    wireframe.DisplayToast(Dravo::LocalizationManager::GetLocalizedString("copiedToClipboard"));
}

}  // namespace Stratolance
