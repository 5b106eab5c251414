/*
 * Provides the pictures, texts and rarity of an item. Texts come from localization keys that are
 * built from the item's id or type, and the rarity's pictures come from the collection. Initialize
 * sets the collection and the configuration together, so a check of the configuration also covers
 * the collection pointer. Until then the getters fall back to neutral values.
 */
#include "data/items/ConsumableDisplayInfo.h"

#include "data/Services.h"
#include "data/items/ConsumableCollection.h"
#include "data/items/Rarity.h"

using Dravo::LocalizationPreprocess;
using Stratolance::Services::GetLocalizedString;
using Stratolance::Services::GetLocalizedStringWithPreprocessing;

namespace Stratolance {
namespace {

/// Returns the type's localization key, such as "metaItem". Empty for None.
std::string TypeKey(ConsumableType type) {
    // None has no key, and callers test for the empty string before they look up a text.
    if (type == ConsumableType::None) return {};
    std::string key(Engine::EnumName(type));
    // Lowers the first letter by its ASCII offset, so "MetaItem" becomes "metaItem". This needs
    // type names that start with a capital letter.
    key[0] = char(key[0] - 'A' + 'a');
    return key;
}

}  // namespace

void ConsumableDisplayInfo::Describe(Engine::Fields& fields) {
    fields("id", id)("icon", icon)("flatIcon", flatIcon)("flatColor", flatColor)("hideInInventory", hideInInventory);
}

void ConsumableDisplayInfo::SetupIdAndIcon(std::string newId, std::string newIcon) {
    id = std::move(newId);
    icon = std::move(newIcon);
}

void ConsumableDisplayInfo::Initialize(const ConsumableCollection& newCollection, const ConsumableConfig& newConfig) {
    // Only the address is kept, so the collection must outlive its use through this object. The
    // configuration is copied, and a repeated call replaces it.
    collection = &newCollection;
    config = newConfig;
}

std::string ConsumableDisplayInfo::Rarity() const {
    // An item that hasn't been configured counts as Common.
    return config ? config->rarity : Stratolance::Rarity::Common;
}
std::string ConsumableDisplayInfo::Background() const {
    return config ? collection->GetRarityBackground(config->rarity) : "";
}
std::string ConsumableDisplayInfo::RaritySprite() const {
    return config ? collection->GetRaritySprite(config->rarity) : "";
}
Engine::Color ConsumableDisplayInfo::RarityColor() const {
    return config ? collection->GetRarityColor(config->rarity) : Engine::Color::Clear;
}

std::string ConsumableDisplayInfo::GetNameLocalized() const {
    // The call is virtual, so a subclass that overrides the other overload also changes this name
    // and DisplayName.
    return GetNameLocalized(LocalizationPreprocess::AllUpperCase);
}
std::string ConsumableDisplayInfo::GetNameLocalized(LocalizationPreprocess preprocess) const {
    // Decals and paint jobs have their own keys, and other types share one prefix, as in
    // "consumableName_flare". The type is None before Initialize, so the shared prefix applies
    // then too.
    const char* prefix = Type() == ConsumableType::Decal      ? "decalName_"
                         : Type() == ConsumableType::PaintJob ? "paintJobName_"
                                                              : "consumableName_";
    return GetLocalizedStringWithPreprocessing(prefix + id, preprocess);
}
std::string ConsumableDisplayInfo::GetHUDNameLocalized() const {
    return GetLocalizedStringWithPreprocessing("consumableHUDName_" + id, LocalizationPreprocess::AllUpperCase);
}
std::string ConsumableDisplayInfo::GetDescriptionLocalized() const {
    return GetLocalizedString("consumableDescription_" + id);
}
std::string ConsumableDisplayInfo::GetShortDescriptionLocalized() const {
    return GetLocalizedString("consumableShortDescription_" + id);
}

std::string ConsumableDisplayInfo::GetConsumableTypeLocalized(LocalizationPreprocess preprocess) const {
    std::string key = TypeKey(Type());
    // The plural has its own key with an added "s", such as "missiles". The check keeps None from
    // looking up a lone "s".
    return key.empty() ? key : GetLocalizedStringWithPreprocessing(key + "s", preprocess);
}
std::string ConsumableDisplayInfo::ConsumableTypeLocalized(LocalizationPreprocess preprocess) const {
    std::string key = TypeKey(Type());
    return key.empty() ? key : GetLocalizedStringWithPreprocessing(key, preprocess);
}

}  // namespace Stratolance
