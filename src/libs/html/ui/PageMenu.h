#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"
#include "libs/html/adapters/RControl.h"

namespace Html {

/// A context menu at the mouse position. The back key or a click outside closes it.
class PageMenu final : public RContextMenu {
public:
    ~PageMenu() override { Close(); }

    int ItemsCount() const override { return int(items.size()); }
    void AddDivider() override { dividers.push_back(items.size()); }
    void AddItem(const std::string& text, bool enabled, std::function<void()> onClick) override;
    void RemoveLastDivider() override;
    void Show(RControl& parent, RPoint location) override;

private:
    struct Item {
        std::string text;
        bool enabled;
        std::function<void()> onClick;
    };
    void Close();

    std::vector<Item> items;
    /// Number of items before each divider.
    std::vector<size_t> dividers;
    Engine::Ref<Engine::Entity> layer;
    Engine::Subscriptions clicks;
};

}  // namespace Html
