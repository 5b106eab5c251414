#include "screens/debug/DebugConsoleViewController.h"

#include "core/IAppDelegate.h"
#include "core/preferences/Settings.h"
#include "data/RemoteConfigCollection.h"
#include "engine/device/Device.h"
#include "match/control/debug/CheatData.h"
#include "screens/hangar/scene/SetHangarLightingBasedOnTime.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<DebugConsoleView> registeredDebugConsole;

SettingRowData DebugSwitch(const char* name, std::function<bool()> get, std::function<void(bool)> set) {
    return {name, {"Off", "On"}, [get] { return int(get()); }, [set](int option) { set(option == 1); }};
}
SettingRowData DebugSwitch(const char* name, bool& flag) {
    return DebugSwitch(
        name, [&flag] { return flag; }, [&flag](bool on) { flag = on; });
}
SettingRowData DebugSwitch(const char* name, const Setting<bool>& setting) {
    return DebugSwitch(
        name, [&setting] { return setting.Get(); }, [&setting](bool on) { setting = on; });
}
}  // namespace

std::vector<SettingRowData> DebugConsoleOptions(IAppDelegate& app) {
    Match::CheatData& cheats = Match::CheatData::Instance();
    // Each start loads the configuration.
    SettingRowData reload{"DebugReloadRemoteConfigs", {"Run"}, [] { return -1; }, [&app](int) { app.RestartGame(); }};
    std::vector<SettingRowData> rows{std::move(reload),
                                     DebugSwitch("ToggleTerrain", cheats.loadTerrain),
                                     DebugSwitch("ToggleJetDebugText", cheats.showJetDebugText),
                                     DebugSwitch("ToggleTargetSphere", cheats.showTargetSphere),
                                     DebugSwitch("InvertYAxis", Settings::InvertYAxis),
                                     DebugSwitch("SpringLever", Settings::SpringThrustLever),
                                     DebugSwitch("AutoAccelerometerCalibration", Settings::AutoCalibrateGyro)};
    if (const Engine::Ref<SetHangarLightingBasedOnTime> light = SetHangarLightingBasedOnTime::Instance()) {
        rows.push_back({"HangarLight",
                        {"Day", "Sunset", "Night"},
                        [light] { return light ? light->SceneLightVariant() : -1; },
                        [light](int variant) {
                            if (light) light->SetSceneLightVariant(variant);
                        }});
    }
    return rows;
}

ConfigurationCache::ConfigurationCache(RemoteConfigurableData<void>& section)
    : IGameCache(section.Key()), section(section) {}

std::string ConfigurationCache::Serialize() const {
    return section.ToJson().dump(2);
}
void ConfigurationCache::Deserialize(const std::string& text) {
    section.Load(section.ReadRecord(Engine::ParseJson(text)));
}
Match::IGameCache::RawObject ConfigurationCache::GetRawObject() {
    return {&section, section.ConfigMetadata().schema};
}

// The view

void DebugConsoleView::Describe(Engine::Fields& fields) {
    fields("closeButton", closeButton)("saveToClipboardButton", saveToClipboardButton)("serializedText",
                                                                                       serializedText);
    fields("optionHolder", optionHolder)("optionTemplate", optionTemplate)("tabsContainer", tabsContainer);
    fields("tabTemplate", tabTemplate);
}

void DebugConsoleView::ShowOptions(std::vector<SettingRowData> rows) {
    for (SettingRowData& data : rows) {
        SettingRow& row = *optionTemplate->Owner().Clone(optionHolder.Get()).Get<SettingRow>();
        row.Owner().SetActive(true);
        data.choose = [this, choose = std::move(data.choose)](int option) {
            choose(option);
            for (auto& each : options) each->Refresh();
        };
        row.Setup(std::move(data));
        options.emplace_back(&row);
    }
}

Tab& DebugConsoleView::AddTab(const std::string& text) {
    Tab& tab = *tabTemplate->Owner().Clone(tabsContainer.Get()).Get<Tab>();
    tab.Owner().SetActive(true);
    tab.SetCaption(text);
    return tab;
}

// The screen

void DebugConsoleViewController::Present() {
    view->ShowOptions(DebugConsoleOptions(app));
    subscriptions += view->closeButton->OnClick.Subscribe([this] { SelfDismiss(); });
    for (IRemoteConfigurable* one : configs.RemoteConfigurables()) {
        auto* section = dynamic_cast<RemoteConfigurableData<void>*>(one);
        if (!section) continue;
        const size_t index = gameCaches.size();
        gameCaches.push_back(std::make_unique<ConfigurationCache>(*section));
        tabs.push_back(&view->AddTab(section->Key()));
        subscriptions += tabs.back()->OnClick.Subscribe([this, index](Tab&) { Select(index); });
    }
    if (gameCaches.empty()) return;
    Select(0);
    subscriptions += view->saveToClipboardButton->OnClick.Subscribe([this] { CopySelected(); });
}

void DebugConsoleViewController::Select(size_t index) {
    constexpr size_t PreviewLength = 4000;  // more would take long to lay out
    selected = index;
    for (size_t i = 0; i < tabs.size(); ++i) tabs[i]->SetIsSelected(i == index);
    view->ShowSerialized(gameCaches[index]->Serialize().substr(0, PreviewLength));
}

void DebugConsoleViewController::CopySelected() const {
    Engine::Device::Current().Share({gameCaches[selected]->Name(), gameCaches[selected]->Serialize(), {}});
}

}  // namespace Stratolance
