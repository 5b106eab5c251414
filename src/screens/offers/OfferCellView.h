#pragma once

#include <memory>

#include "engine/base/Time.h"
#include "screens/offers/GenericOfferItem.h"
#include "screens/offers/OfferMotions.h"
#include "screens/store/StoreCell.h"

namespace Harrowen::Store::Models {
struct Product;
}

namespace Stratolance {

class DailyLoginRewardItemView;
class InfoBubbleView;
struct Reward;

/// Returns the offer as it is in the latest catalogue, which is fetched again after purchases. An offer that has left
/// the catalogue, for example because the player has bought it, is returned as sold out.
std::shared_ptr<const Harrowen::Store::Models::Product> CurrentOffer(
    const ScreenServices& services, const std::shared_ptr<const Harrowen::Store::Models::Product>& offer);
/// Returns what the offer's card shows at the moment. Call it again regularly, because offers expire or sell out.
StoreCellContent DescribeOffer(const ScreenServices& services, const Harrowen::Store::Models::Product& offer);
StoreCellContent DescribeFirstPurchaseBonus(const ScreenServices& services);

/// Loads a picture and shows it in the image. If the address is empty or loading fails, the image stays as it is.
Engine::Task<> ShowOfferBackground(Engine::Ref<Engine::Image> image, std::string address);

/// Card of an offer that costs real money, for the shop and for popups. Each offer names the template that shows it;
/// the templates are at the end of this file.
class OfferCellView : public StoreCell {
public:
    static constexpr Engine::Vector2 Size{560, 816};

    /// Raised by the close button, which only the templates for popups show.
    Engine::Event<> OnCloseClicked;

    /// Shows an offer. To update only the texts that change, such as the time left, call the other Setup.
    void Setup(const ScreenServices& services, const Harrowen::Store::Models::Product& product);
    using StoreCell::Setup;
    /// Plays the card's entrance animation with a sound.
    void StartAnimationWithDelay(float seconds);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

protected:
    /// Adds cards for what the offer contains.
    virtual void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& product);

    Engine::Ref<Engine::RectTransform> cellsTransform;
    Engine::Ref<LabelledOfferItem> itemCellPrefab;

private:
    Engine::Ref<Engine::Button> closeButton;
    // Parts that the entrance animation moves
    Engine::Ref<Engine::CanvasGroup> card, offerContent, blueImage;
    Engine::Ref<Engine::Image> topTip;
};

/// Offer of an aircraft with its equipment, mostly as text.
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

/// Offer of an aircraft, possibly with upgraded parts, a paint job and currencies, each with a picture.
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

/// Offer of a calendar with a gift for each day.
class PremiumCalendarCellView : public OfferCellView {
public:
    void Describe(Engine::Fields& fields) override;

protected:
    void BuildItemCells(const ScreenServices& services, const Harrowen::Store::Models::Product& product) override;

private:
    std::vector<Engine::Ref<DailyLoginRewardItemView>> itemViews;
    /// Explains the day that the player presses.
    Engine::Ref<InfoBubbleView> infoBubble;
    Engine::Subscriptions itemPresses;
};

/// Shows the bonus that comes with the player's first purchase. It can't be bought itself.
class FirstPurchaseOfferCellView : public OfferCellView {
public:
    void SetupWithRewards(const ScreenServices& services);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Color labelColor = Engine::Color::Rgb(0xFFDA74);
};

// Templates that offers refer to by name, each with a layout file of its own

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
