#pragma once

#include "match/control/debug/GameCache.h"
#include "screens/debug/DebugOptions.h"

namespace Stratolance {

template <class T>
class RemoteConfigurableData;

/// A section of the configuration that the debug console can show, change and copy.
class ConfigurationCache final : public Match::IGameCache {
public:
    explicit ConfigurationCache(RemoteConfigurableData<void>& section);

    std::string Serialize() const override;
    void Deserialize(const std::string& text) override;
    RawObject GetRawObject() override;

private:
    RemoteConfigurableData<void>& section;
};

class DebugConsoleView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, saveToClipboardButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void ShowOptions(std::vector<SettingRowData> options);
    void RefreshOptions();
    Tab& AddTab(const std::string& text);
    void ShowSerialized(const std::string& text) { serializedText->SetText(text); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> optionHolder, tabsContainer;
    Engine::Ref<Engine::Text> serializedText;
    Engine::Ref<SettingRow> optionTemplate;
    Engine::Ref<Tab> tabTemplate;
    std::vector<Engine::Ref<SettingRow>> options;
};

/// Shows the options for developers and testers on one side, and all sections of the configuration on the other.
class DebugConsoleViewController final : public ViewControllerImplementation<DebugConsoleView>, ScreenServices {
public:
    DebugConsoleViewController(const ScreenServices& services, IAppDelegate& app)
        : ScreenServices(services), app(app) {}

    /// Updates the displayed options after one was changed elsewhere.
    void Refresh() { view->RefreshOptions(); }

private:
    void Present() override;
    void Select(size_t index);
    void CopySelected() const;

    IAppDelegate& app;
    std::vector<std::unique_ptr<Match::IGameCache>> gameCaches;
    std::vector<Tab*> tabs;
    size_t selected = 0;
};

}  // namespace Stratolance
