#pragma once

#include <optional>
#include <string>

#include "data/items/ConsumablesData.h"
#include "engine/base/Math.h"
#include "libs/localization/LocalizationPreprocess.h"

namespace Stratolance {

class ConsumableCollection;

/// Data that a list cell needs to show an item. Icon and Background are names of pictures, or empty.
class IGameplayItemUiData {
public:
    virtual ~IGameplayItemUiData() = default;
    virtual std::string DisplayName() const = 0;
    virtual std::string Icon() const = 0;
    virtual std::string Background() const = 0;
};

/// Pictures and texts of an item, which are part of the game and shared by all its tiers. The type and the rarity are
/// only known once a server has configured the item.
class ConsumableDisplayInfo : public IGameplayItemUiData {
public:
    void Describe(Engine::Fields& fields);
    /// Sets the data of an item that is created while the game is running.
    void SetupIdAndIcon(std::string newId, std::string newIcon);

    /// Adds the server's configuration. The collection provides the pictures of the rarity.
    void Initialize(const ConsumableCollection& newCollection, const ConsumableConfig& newConfig);
    bool Initialized() const { return config.has_value(); }

    const std::string& Id() const { return id; }
    std::string Icon() const override { return icon; }
    const std::string& FlatIcon() const { return flatIcon; }
    Engine::Color FlatColor() const { return flatColor; }
    bool HideInInventory() const { return hideInInventory; }

    ConsumableType Type() const { return config ? config->ConsumableType() : ConsumableType::None; }
    std::string Rarity() const;
    bool IsInLootbox() const { return config && config->inLootbox; }
    std::string Background() const override;
    std::string RaritySprite() const;
    Engine::Color RarityColor() const;

    std::string DisplayName() const override { return GetNameLocalized(); }
    /// Returns the name in upper case, as titles and cells show it.
    virtual std::string GetNameLocalized() const;
    virtual std::string GetNameLocalized(Dravo::LocalizationPreprocess preprocess) const;
    virtual std::string GetHUDNameLocalized() const;
    virtual std::string GetDescriptionLocalized() const;
    virtual std::string GetShortDescriptionLocalized() const;
    /// Returns the plural name of the item's type, such as "Missiles".
    virtual std::string GetConsumableTypeLocalized(Dravo::LocalizationPreprocess preprocess) const;
    /// Returns the singular name of the item's type, such as "Missile".
    std::string ConsumableTypeLocalized(Dravo::LocalizationPreprocess preprocess) const;

private:
    std::string id, icon, flatIcon;
    Engine::Color flatColor;
    bool hideInInventory = false;

    const ConsumableCollection* collection = nullptr;
    std::optional<ConsumableConfig> config;
};

}  // namespace Stratolance
