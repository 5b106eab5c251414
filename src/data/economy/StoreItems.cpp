#include "data/economy/StoreItems.h"

#include "engine/base/Text.h"
#include "protocol/economy/deliver_result.pb.h"

namespace Stratolance {

static constexpr std::pair<std::string_view, StoreDeliveryType> DeliveryTypes[]{
    {"currency", StoreDeliveryType::Currency},       {"consumable", StoreDeliveryType::Consumable},
    {"aircraft", StoreDeliveryType::Aircraft},       {"lootbox", StoreDeliveryType::Lootbox},
    {"paintjob", StoreDeliveryType::PaintJob},       {"piggyBank", StoreDeliveryType::PiggyBank},
    {"divAduzPass", StoreDeliveryType::DivAduzPass}, {"premiumCalendar", StoreDeliveryType::PremiumCalendar},
    {"battlePass", StoreDeliveryType::BattlePass}};

StoreDeliveredItem StoreDeliveredItem::BuildStoreDeliveredItem(const protos::DeliverResult& result) {
    return {result.deliver_type(), result.item_id(), Stratolance::Reward::BuildReward(result.rewards()),
            ParseType(result.deliver_type())};
}

StoreDeliveryType StoreDeliveredItem::ParseType(std::string_view deliveryType) {
    for (auto [word, type] : DeliveryTypes) {
        if (deliveryType.find(word) != deliveryType.npos) return type;
    }
    const bool isPass = Engine::FindIgnoringCase(deliveryType, "battlepass") != deliveryType.npos;
    return isPass ? StoreDeliveryType::BattlePass : StoreDeliveryType::Unknown;
}
KnownNames StoreDeliveredItem::TypeNames() {
    return NamesIn(DeliveryTypes);
}

StoreSectionMetadata::StoreSectionMetadata(std::string_view metadata) {
    if (!metadata.empty()) Engine::ReadJson(metadata, *this);
}

void StoreSectionMetadata::Describe(Engine::Fields& fields) {
    fields.As<KnownName<Ids>>("SectionId", sectionId)("Enabled", enabled);
}
KnownNames StoreSectionMetadata::Ids() {
    return {"Welcome", "SpecialOffer", "FreeItem",       "DivAduz",      "PremiumCalendar",
            "Lootbox", "Missile",      "Countermeasure", "HardCurrency", "SoftCurrency"};
}

}  // namespace Stratolance
