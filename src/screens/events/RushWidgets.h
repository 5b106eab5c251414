#pragma once

#include "data/events/EventsData.h"
#include "screens/hangar/OffersWidget.h"

namespace Stratolance {

/// Base class of the widgets that show the bonuses of a rush event, such as lower prices or higher rewards for a
/// limited time.
class EventWidget : public Engine::Component {
public:
    virtual std::string EventType() const = 0;
    /// The event must be running.
    virtual void Setup(const EventConfig& event);
    Engine::DateTime EndDate() const { return endDate; }
    void Display() { Owner().SetActive(true); }
    void Hide() { Owner().SetActive(false); }

private:
    Engine::DateTime endDate;
};

class JetRushWidget final : public EventWidget {
public:
    std::string EventType() const override { return EventsData::JetRushKey; }
    void Setup(const EventConfig& event) override;
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> costDiscount, timeReduction;
    Engine::Ref<Engine::Text> costDiscountText, timeReductionText;
};

class BattleRushWidget final : public EventWidget {
public:
    std::string EventType() const override { return EventsData::BattleRushKey; }
    void Setup(const EventConfig& event) override;
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> xpBonus, softBonus;
    Engine::Ref<Engine::Text> xpBonusText, softBonusText;
};

class SupplyRushWidget final : public EventWidget {
public:
    std::string EventType() const override { return EventsData::SupplyRushKey; }
};

/// Shows the running rush events in turn, with the time that is left. Hidden if there are none.
class EventsWidget final : public Engine::Component {
public:
    /// Raised with the type of the event that is visible.
    Engine::Event<const std::string&> OnClick;

    void Setup(const EventsConfig& events);

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnFixedStep() override;

private:
    void DisplayNext();
    void UpdateTimeLeft();

    float switchInterval = 6, timeElapsed = 0;
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> timeRemainingText;
    Engine::Ref<JetRushWidget> jetRush;
    Engine::Ref<BattleRushWidget> battleRush;
    Engine::Ref<SupplyRushWidget> supplyRush;
    std::vector<Engine::Ref<OfferButtonIndicator>> indicators;
    std::vector<Engine::Ref<EventWidget>> widgetsToDisplay;
    /// Index of the visible event. Has no meaning if widgetsToDisplay is empty.
    size_t currentIndex = 0;
};

}  // namespace Stratolance
