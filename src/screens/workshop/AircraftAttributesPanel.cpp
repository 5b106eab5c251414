/*
 * Shows an aircraft's name, tier, power and attributes, with buttons to buy or use it. Each
 * attribute is a row of text with a two-part bar, which can compare two aircraft, preview a change
 * or show the highest level. AircraftAttributeBars feeds the four rows and checks in every frame
 * which explanation is being held down. AircraftAttributesPanel fills in the rest; its owner sets
 * the aircraft first, then the rarity and the state of the buttons, because the earlier calls
 * reset what the later ones show.
 */
#include "screens/workshop/AircraftAttributesPanel.h"

#include <algorithm>
#include <cmath>

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/aircraft/AircraftData.h"
#include "engine/ui/Screen.h"
#include "engine/ui/text/ContentText.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "screens/arena/ArenaLocalizer.h"
#include "screens/common/PurchaseUtils.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<AircraftAttribute, AircraftAttributeBars, AircraftAttributesPanel> registered;

// People who are red-green blind can tell blue from red, but not green.
constexpr Engine::Color Better = Engine::Color::Rgb(0x5CC8FF), Worse = Engine::Color::Rgb(0xF0563F),
                        Highest{1, 0.76f, 0.24f, 1};
/// Smaller differences aren't shown.
constexpr float Visible = 0.0005f;

// Writes a number in the player's local format, by default with two decimals.
std::string AttributeText(float value, const char* form = "0.00") {
    return Engine::FormatValue(value).ToString(form, Engine::NumberCulture::Of(FormatUtils::LocalCultureInfo()));
}

void Span(Engine::Image& image, float from, float to) {
    image.GetRect().SetAnchors({from, 0}, {to, 1});
    image.GetRect().SetOffsetMin({});
    image.GetRect().SetOffsetMax({});
    if (Engine::ReadsFromRight(image.GetWorld())) image.GetRect().Mirror();
}

}  // namespace

std::string PowerCaption(int64_t power) {
    return CapitalText("arena_power", ArenaLocalizer::FormatPower(power));
}

void AircraftAttribute::Describe(Engine::Fields& fields) {
    fields("nameText", nameText)("baselineText", baselineText);
    fields("baselineImage", baselineImage)("deltaImage", deltaImage)("infoButton", infoButton);
}

// The text shows the compared value, and its colour says how it stands against the baseline. With
// a baseline of 4, a comparison of 5 and a maximum of 10, the text is 5.00 in the better colour,
// the first part of the bar ends at 0.4 and the second reaches from there to 0.5.
void AircraftAttribute::SetComparison(float baseline, float comparison, float max) {
    baselineText->SetText(AttributeText(comparison));
    baselineText->SetColor(std::abs(baseline - comparison) < Visible ? Engine::Color::White
                           : comparison < baseline                   ? Worse
                                                                     : Better);
    SetFill(baseline, comparison, max);
}

// Shows the present value and behind it the change, for example 1.50 -0.25. Here delta is a
// difference and not a second value, so the bar gets value + delta as its comparison.
void AircraftAttribute::SetBaseline(float value, float delta, float max) {
    std::string text = AttributeText(value);
    baselineText->SetColor(Engine::Color::White);
    if (std::abs(delta) >= Visible) {
        // Small changes get a third decimal, since 0.004 would be rounded to nothing with two.
        // Changes below Visible, half of the third decimal, were already left out above.
        const char* form = std::abs(delta) < 0.01f ? "+0.###;-0.###" : "+0.##;-0.##";
        // These codes repeat the colours Worse and Better as text and must be changed together
        // with them.
        text += " " + TextUtils::SetColor(AttributeText(delta, form), delta < 0 ? "#F0563F" : "#5CC8FF");
    }
    baselineText->SetText(text);
    SetFill(value, value + delta, max);
}

void AircraftAttribute::SetMaxLevel(float current, float maxLevel, float max) {
    baselineText->SetText(AttributeText(maxLevel));
    baselineText->SetColor(Highest);
    SetFill(current, maxLevel, max);
    // Must follow SetFill, which has just given the second part the colour for better or worse.
    deltaImage->SetColor(Highest);
}

// The first part of the bar ends at the lower value and the second part covers the difference, so
// a loss is told from a gain by its colour alone. With a baseline of 6, a comparison of 4 and a
// maximum of 10, the second part lies between 0.4 and 0.6 in the colour for worse. Equal values
// leave it without width.
void AircraftAttribute::SetFill(float baseline, float comparison, float max) {
    // A maximum of zero gives an empty bar instead of a division by zero, and values above the
    // maximum fill the bar without running over its end.
    const auto share = [max](float value) { return max > 0 ? std::clamp(value / max, 0.0f, 1.0f) : 0; };
    const float low = share(std::min(baseline, comparison)), high = share(std::max(baseline, comparison));
    Span(*baselineImage, 0, low);
    Span(*deltaImage, low, high);
    deltaImage->SetColor(comparison < baseline ? Worse : Better);
}

void AircraftAttributeBars::Describe(Engine::Fields& fields) {
    fields("armor", armor)("firepower", firepower)("mobility", mobility)("speed", speed);
    fields("seeAtMaxLevelButton", seeAtMaxLevelButton)("bubbleView", bubbleView);
}

void AircraftAttributeBars::OnEnable() {
    const std::pair<AircraftAttribute*, const char*> names[] = {{armor.Get(), "aircraftAttributeArmor"},
                                                                {firepower.Get(), "aircraftAttributeFirepower"},
                                                                {mobility.Get(), "aircraftAttributeMobility"},
                                                                {speed.Get(), "aircraftAttributeThrust"}};
    // The same key gives the row's name and, through Explain, the title and text of its bubble.
    for (auto [attribute, key] : names) {
        attribute->nameText->SetText(Dravo::LocalizationManager::GetLocalizedString(key));
        Explain(*attribute->infoButton, key);
    }
}

// Registers the text that appears while a control is held down. An older entry for the control is
// removed first, so that OnEnable can run again and SetAircraft can give the archetype button a
// new key without leaving the old one to be found first.
void AircraftAttributeBars::Explain(Engine::Control& control, const std::string& key) {
    std::erase_if(explained, [&](const auto& other) { return other.first.Get() == &control; });
    explained.emplace_back(&control, key);
}

// Each row is measured against its own maximum, so attributes with different ranges fill their
// bars comparably. The two methods below do the same with their kinds of values.
void AircraftAttributeBars::CompareAttributes(const AircraftAttributes& baseline, const AircraftAttributes& comparison,
                                              const AircraftAttributes& max) {
    armor->SetComparison(baseline.durability, comparison.durability, max.durability);
    firepower->SetComparison(baseline.firePower, comparison.firePower, max.firePower);
    mobility->SetComparison(baseline.maneuverability, comparison.maneuverability, max.maneuverability);
    speed->SetComparison(baseline.speed, comparison.speed, max.speed);
}

void AircraftAttributeBars::SetAttributes(const AircraftAttributes& baseline, const AircraftAttributes& delta,
                                          const AircraftAttributes& max) {
    armor->SetBaseline(baseline.durability, delta.durability, max.durability);
    firepower->SetBaseline(baseline.firePower, delta.firePower, max.firePower);
    mobility->SetBaseline(baseline.maneuverability, delta.maneuverability, max.maneuverability);
    speed->SetBaseline(baseline.speed, delta.speed, max.speed);
}

void AircraftAttributeBars::ShowAttributesAtMaxLevel(const AircraftAttributes& current,
                                                     const AircraftAttributes& maxLevel,
                                                     const AircraftAttributes& max) {
    armor->SetMaxLevel(current.durability, maxLevel.durability, max.durability);
    firepower->SetMaxLevel(current.firePower, maxLevel.firePower, max.firePower);
    mobility->SetMaxLevel(current.maneuverability, maxLevel.maneuverability, max.maneuverability);
    speed->SetMaxLevel(current.speed, maxLevel.speed, max.speed);
}

void AircraftAttributeBars::OnFrame() {
    const auto asked =
        std::ranges::find_if(explained, [](const auto& each) { return each.first && each.first->Pressed(); });
    if (asked == explained.end()) {
        bubbleView->Hide();
    } else if (!bubbleView->IsActiveAndEnabled()) {
        // Runs only while the bubble is hidden, so its text and place are set once for each time
        // it appears and not in every frame.
        ShowBubble(asked->second);
    }
    const bool pressed = seeAtMaxLevelButton->Pressed();
    // Raised on pressing and on releasing. By then isMaxLevelAsked already holds the new state, so
    // listeners can read from it which of the two happened.
    if (std::exchange(isMaxLevelAsked, pressed) != pressed) OnMaxLevelButton();
}

void AircraftAttributeBars::ShowBubble(const std::string& key) {
    constexpr float Distance = 48;
    bubbleView->SetTitle(Dravo::LocalizationManager::GetLocalizedString(key));
    bubbleView->SetMessage(Dravo::LocalizationManager::GetLocalizedString(key + "Description"));
    // Place the bubble towards the middle of the screen, where the aircraft is.
    const auto corners = Engine::RectTransform::Of(Owner()).WorldCorners();
    // The sum of two opposite corners is twice the centre, so comparing it with the full width
    // tells the half of the screen. Corners at 100 and 500 on a width of 1920 give 600, which is
    // on the left.
    const bool isOnTheLeft = corners[0].x + corners[2].x < Engine::Screen::Of(GetWorld()).Size().x;
    auto& place = Engine::RectTransform::Of(bubbleView->Owner());
    // On the left, the bubble's left edge is placed 48 units beyond the right edge of its parent;
    // on the right it is the other way round.
    place.SetAnchors({isOnTheLeft ? 1.0f : 0, 0.5f}, {isOnTheLeft ? 1.0f : 0, 0.5f});
    place.SetPivot({isOnTheLeft ? 0 : 1.0f, 0.5f});
    place.SetAnchoredPosition({isOnTheLeft ? Distance : -Distance, 0});
    bubbleView->Show();
}

void AircraftAttributesPanel::Describe(Engine::Fields& fields) {
    fields("nameText", nameText)("tierText", tierText)("subtitleText", subtitleText)("powerText", powerText);
    fields("rarityImage", rarityImage)("starTierView", starTierView)("archetypeButton", archetypeButton);
    fields("attributes", attributes)("purchaseButton", purchaseButton)("useButton", useButton);
    fields("staticButton", staticButton)("lockedButton", lockedButton);
}

// Purchase and use share one cooldown, so a quick second tap doesn't get through even if the other
// button has just taken the first one's place. The locked button has no such limit.
void AircraftAttributesPanel::OnCreate() {
    purchaseButton->OnClick.Add([this] {
        if (cooldown.LetsThrough()) OnPurchaseClicked();
    });
    useButton->OnClick.Add([this] {
        if (cooldown.LetsThrough()) OnUseClicked();
    });
    staticButton->SetInteractable(false);
    lockedButton->OnClick.Add([this] { OnLockedClicked(); });
}

// With a power given, the panel shows it and hides the subtitle; without one it shows the highest
// upgrade instead.
void AircraftAttributesPanel::SetAircraft(const Aircraft& aircraft, std::optional<int64_t> power) {
    using Dravo::LocalizationManager;
    nameText->SetText(Engine::ToUpper(aircraft.GetNameLocalized()));
    tierText->SetText(LocalizationManager::GetLocalizedString("tierX", aircraft.tier));
    powerText->SetText(power ? PowerCaption(*power) : "");
    subtitleText->SetText(LocalizationManager::GetLocalizedString("maxUpgradeX", aircraft.MaxUpgrade()));
    subtitleText->Owner().SetActive(!power);
    const std::string archetype = "aircraftArchetype" + aircraft.archetypeKey;
    // An archetype without a text of its own has no button.
    archetypeButton->Owner().SetActive(LocalizationManager::ContainsKey(archetype));
    archetypeButton->SetCaption(TextUtils::GetIconMesh(TextUtils::IconInfo) + " " +
                                LocalizationManager::GetLocalizedString(archetype));
    attributes->Explain(*archetypeButton, archetype);
    // Rarity and stars stay hidden unless SetRarity is called afterwards. It has to come later for
    // the tier's text as well, which both methods write.
    rarityImage->Owner().SetActive(false);
    starTierView->Owner().SetActive(false);
}

void AircraftAttributesPanel::SetRarity(const std::string& localizedName, Engine::Color color, int starFragments) {
    tierText->SetText(localizedName);
    tierText->SetColor(color);
    rarityImage->Owner().SetActive(true);
    rarityImage->SetColor(color);
    starTierView->Owner().SetActive(true);
    starTierView->SetupWithFragments(starFragments);
}

// Shows the one button that fits the state and hides the purchase button, so EnablePurchase has to
// be called after this.
void AircraftAttributesPanel::SetState(State state) {
    purchaseButton->Owner().SetActive(false);
    useButton->Owner().SetActive(state == State::Interactable);
    staticButton->Owner().SetActive(state == State::Static);
    lockedButton->Owner().SetActive(state == State::Locked);
}

// Swaps the purchase and use buttons and leaves the static and locked ones as SetState put them.
void AircraftAttributesPanel::EnablePurchase(bool purchase) {
    purchaseButton->Owner().SetActive(purchase);
    useButton->Owner().SetActive(!purchase);
}

// A cost of zero reads as free. With a balance, the caption shows what the player has and what is
// needed, such as 30/50 behind the currency's icon; without one it shows the plain price.
void AircraftAttributesPanel::SetPurchaseInfo(const PurchaseInfo& price, std::optional<int64_t> balance) {
    TakesPayment::Set(*purchaseButton, price.Cost() > 0);
    purchaseButton->SetCaption(price.Cost() == 0 ? CapitalText("free")
                               : balance         ? TextUtils::GetCurrencyIcon(price.RichTextIconName()) + " " +
                                               FormatUtils::FormatInteger(*balance) + "/" +
                                               FormatUtils::FormatInteger(price.Cost())
                                         : PriceTag(price));
}

void AircraftAttributesPanel::SetLockedText(const std::string& picture, const std::string& text, bool explains) {
    // The button reacts to clicks, and so raises OnLockedClicked, only if there is something to
    // explain.
    lockedButton->SetInteractable(explains);
    lockedButton->SetCaption(TextUtils::GetIconMesh(picture) + " " + text);
}

}  // namespace Stratolance
