#pragma once

#include <span>
#include <string>

#include "data/ItemList.h"
#include "data/items/ConsumableDisplayInfo.h"

namespace Stratolance {

/// The looks of a sticker for aircraft: its icon is what they wear. Price and rules stand in the DecalConfig of the
/// same id.
class Decal final : public ConsumableDisplayInfo {
public:
    using ConsumableDisplayInfo::GetNameLocalized;
    std::string GetNameLocalized() const override;
    std::string GetDescriptionLocalized() const override;
};

/// The looks of all decals.
class DecalCollection {
public:
    void Describe(Engine::Fields& fields);
    /// Throws std::invalid_argument when two decals have the same id.
    void Initialize() { byId = ItemIndex<Decal>(decals); }

    // Additions count from the next Initialize on

    /// Null for an unknown id.
    const Decal* GetById(std::string_view id) const { return byId.Find(id); }
    /// One for each id, null for unknown ones.
    std::vector<const Decal*> BuildListByIds(std::span<const std::string> ids) const;
    const ItemList<Decal>& All() const { return decals; }
    void AddDecalToDecalList(std::shared_ptr<Decal> decal) { PutItem(decals, std::move(decal)); }

private:
    ItemList<Decal> decals;
    ItemIndex<Decal> byId;
};

}  // namespace Stratolance
