#pragma once

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"

namespace Stratolance {

/// Items that are part of the game. Each has a unique Id().
template <class Item>
using ItemList = std::vector<std::shared_ptr<Item>>;

/// Adds an item at the end of the list and removes any other item with the same id.
template <class Item>
void PutItem(ItemList<Item>& items, std::shared_ptr<Item> item) {
    auto same = std::find_if(items.begin(), items.end(), [&](auto& one) { return one->Id() == item->Id(); });
    if (same != items.end()) items.erase(same);
    items.push_back(std::move(item));
}

/// Finds the items of a list by their ids.
template <class Item>
class ItemIndex {
public:
    ItemIndex() = default;
    /// Throws std::invalid_argument if two items have the same id.
    explicit ItemIndex(const ItemList<Item>& items) {
        for (auto& item : items) {
            if (byId.contains(item->Id())) throw std::invalid_argument("There are two items with the id " + item->Id());
            byId[item->Id()] = item;
        }
    }

    /// Null if the id is unknown.
    const Item* Find(std::string_view id) const {
        auto item = byId.Find(id);
        return item ? item->get() : nullptr;
    }

private:
    Engine::OrderedMap<std::string, std::shared_ptr<Item>> byId;
};

}  // namespace Stratolance
