#pragma once

#include "engine/base/Time.h"
#include "screens/offers/GenericOfferItem.h"
#include "screens/offers/OfferMotions.h"
#include "screens/store/StoreCell.h"

namespace Harrowen::Store::Models {
struct Product;
}

namespace Stratolance {

class DailyLoginRewardItemView;
struct Reward;

/// What a card says of an offer just now: its time runs out, and others of its kind are sold.
StoreCellContent DescribeOffer(const ScreenServices& services, const Harrowen::Store::Models::Product& offer);
StoreCellContent DescribeFirstPurchaseBonus(const ScreenServices& services);

/// Nothing happens without an address; a picture that can't be loaded leaves the present one.
Engine::Task<> ShowOfferBackground(Engine::Ref<Engine::Image> image, std::string address);

/// An offer for real money: a card of the shop, or the inside of a popup. The offer names the template that shows it;
/// those that there are stand at the end of this file.
class OfferCellView : public StoreCell {
public:
    static constexpr Engine::Vector2 Size{560, 816};

    /// Only popups have a button for it.
    Engine::Event<> OnCloseClicked;

    /// What the card says can change later, by the other Setup; what the offer holds stays.
    void Setup(const ScreenServices& services, const Harrowen::Store::Models::Product& product);
    using StoreCell::Setup;
    /// Its entrance, with a sound.
    void StartAnimationWithDelay(float seconds) override;

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;

protected:
    /// The things that the offer holds.
    virtual void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& product);

    Engine::Ref<Engine::RectTransform> cellsTransform;
    Engine::Ref<LabelledOfferItem> itemCellPrefab;

private:
    Engine::Ref<Engine::Button> closeButton;
    // Parts that its motion moves
    Engine::Ref<Engine::CanvasGroup> card, offerContent, blueImage;
    Engine::Ref<Engine::Image> topTip;
};

/// An aircraft with what belongs to it.
class JetOfferCellView : public OfferCellView {
public:
    void Describe(Engine::Fields& fields) override;

protected:
    void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& product) override;

private:
    void AddPoolItem(const std::string& title, const std::string& description, const Engine::Sprite& icon);

    Engine::Ref<Engine::Image> backgroundImage;
    Engine::Ref<Engine::Entity> aircraftInfoPanel, paintJobPanel, softPanel, hardPanel, itemGroupPanel;
    Engine::Ref<Engine::Text> aircraftInfo, paintJobName, softAmount, hardAmount;
    std::vector<Engine::Ref<TierOfferItem>> tierOfferItemPool;
    size_t poolItems = 0;
};

/// An aircraft, perhaps with better parts, a paint job and currencies, each as a picture.
class TierOfferCellView : public OfferCellView {
public:
    void Describe(Engine::Fields& fields) override;

protected:
    void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& product) override;

private:
    Engine::Ref<Engine::Image> aircraftImage, paintJobImage;
    Engine::Ref<Engine::Entity> paintJobPanel, upgradesPanel, softPanel, hardPanel, currencyPlusSign;
    Engine::Ref<Engine::Text> aircraftName, paintJobName, upgradesAmount, softAmount, hardAmount;
};

/// A calendar of gifts, day by day.
class PremiumCalendarCellView : public OfferCellView {
public:
    void Describe(Engine::Fields& fields) override;

protected:
    void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& product) override;

private:
    std::vector<Engine::Ref<DailyLoginRewardItemView>> itemViews;
};

/// The gift that comes with the first purchase. It can't be bought itself.
class FirstPurchaseOfferCellView : public OfferCellView {
public:
    void SetupWithRewards(const ScreenServices& services);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Color labelColor = Engine::Color::Rgb(0xFFDA74);
};

// The templates that offers name, each with a layout of its own

class BundleOffer_Card final : public OfferCellView {};
class BundleOffer_Popup final : public OfferCellView {};
class JetOffer_Card final : public JetOfferCellView {};
class JetOffer_Popup final : public JetOfferCellView {};
class TierOffer_Card final : public TierOfferCellView {};
class TierOffer_Popup final : public TierOfferCellView {};
class PremiumCalendar_Card final : public PremiumCalendarCellView {};
class PremiumCalendar_Popup final : public PremiumCalendarCellView {};
class FirstPurchaseBonusView_Card final : public FirstPurchaseOfferCellView {};

}  // namespace Stratolance
