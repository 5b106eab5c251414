#pragma once

#include <span>
#include <string>

#include "data/ItemList.h"
#include "data/items/ConsumableDisplayInfo.h"

namespace Stratolance {

/// Display data of a decal. Aircraft wear its icon as a sticker. The price and the rules are in the DecalConfig with
/// the same id.
class Decal final : public ConsumableDisplayInfo {
public:
    using ConsumableDisplayInfo::GetNameLocalized;
    std::string GetNameLocalized() const override;
    std::string GetDescriptionLocalized() const override;
};

/// Display data of all decals.
class DecalCollection {
public:
    void Describe(Engine::Fields& fields);
    /// Builds the index that the lookups use. Call it again after adding decals. Throws std::invalid_argument if two
    /// decals have the same id.
    void Initialize() { byId = ItemIndex<Decal>(decals); }

    /// Null if the id is unknown.
    const Decal* GetById(std::string_view id) const { return byId.Find(id); }
    /// Returns one entry for each id, which is null if the id is unknown.
    std::vector<const Decal*> BuildListByIds(std::span<const std::string> ids) const;
    const ItemList<Decal>& All() const { return decals; }
    void AddDecalToDecalList(std::shared_ptr<Decal> decal) { PutItem(decals, std::move(decal)); }

private:
    ItemList<Decal> decals;
    ItemIndex<Decal> byId;
};

}  // namespace Stratolance
