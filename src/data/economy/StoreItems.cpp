#include "data/economy/StoreItems.h"

#include "engine/base/Text.h"
#include "protocol/economy/deliver_result.pb.h"

namespace Stratolance {

StoreDeliveredItem StoreDeliveredItem::BuildStoreDeliveredItem(const protos::DeliverResult& result) {
    return {result.deliver_type(), result.item_id(), Stratolance::Reward::BuildReward(result.rewards()),
            ParseType(result.deliver_type())};
}

StoreDeliveryType StoreDeliveredItem::ParseType(std::string_view deliveryType) {
    using enum StoreDeliveryType;
    static constexpr std::pair<std::string_view, StoreDeliveryType> words[] = {
        {"currency", Currency},       {"consumable", Consumable},
        {"aircraft", Aircraft},       {"lootbox", Lootbox},
        {"paintjob", PaintJob},       {"piggyBank", PiggyBank},
        {"divAduzPass", DivAduzPass}, {"premiumCalendar", PremiumCalendar}};
    for (auto [word, type] : words) {
        if (deliveryType.find(word) != deliveryType.npos) return type;
    }
    return Engine::FindIgnoringCase(deliveryType, "battlepass") != deliveryType.npos ? BattlePass : Unknown;
}

StoreSectionMetadata::StoreSectionMetadata(std::string_view metadata) {
    if (!metadata.empty()) Engine::ReadJson(metadata, *this);
}

void StoreSectionMetadata::Describe(Engine::Fields& fields) {
    fields("SectionId", sectionId)("Enabled", enabled);
}

}  // namespace Stratolance
