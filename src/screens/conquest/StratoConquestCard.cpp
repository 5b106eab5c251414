/*
 * Moves a conquest card through its life on the table: it flies in, bobs while it waits, swings to
 * the centre, turns over, and then shrinks away, returns or leaves the screen. The setup methods
 * fill the back and the front before these animations show them. Most movements go through Play,
 * which keeps a single running sequence in activeSequence, and the routines wait until theirs is
 * over. The resting pose in drawn is where the card flies to and idles, while isMine chooses the
 * front, the sound and the timing of a reveal.
 */
#include "screens/conquest/StratoConquestCard.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "data/economy/Reward.h"
#include "data/items/ConsumableCollection.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/logging/Logger.h"
#include "metagame/conquest/MetagameStratoConquestCache.h"

namespace Stratolance {

using Engine::Ease;
using Tower = StratoConquestTowerCache;

namespace ConquestCardSounds {
constexpr uint32_t Appear = AudioEvents::SfxStratoConquestCardAppear,
                   RevealDelay = AudioEvents::SfxStratoConquestCardRevealDelay,
                   Reveal = AudioEvents::SfxStratoConquestCardReveal, Bomb = AudioEvents::SfxStratoConquestCardBomb,
                   RewardNormal = AudioEvents::SfxStratoConquestRewardNormal,
                   RewardJackpot = AudioEvents::SfxStratoConquestRewardJackpot,
                   RewardSuperJackpot = AudioEvents::SfxStratoConquestRewardSuperJackpot;
}

const Engine::RegisterComponents<StratoConquestCard> registered;

/// Waits until the animation has finished or was stopped.
static Engine::Until EndOfMotion(Engine::Tween motion) {
    return {[motion] { return !motion.IsActive(); }};
}

void StratoConquestCard::Describe(Engine::Fields& fields) {
    fields("button", button)("cardBackContainer", cardBackContainer)("cardBack", cardBack)("cardBackIcon",
                                                                                           cardBackIcon);
    fields("cardFrontContainer", cardFrontContainer)("cardFront", cardFront)("mineCardFront", mineCardFront);
    fields("glowImage", glowImage)("itemImage", itemImage)("itemName", itemName)("itemAmount", itemAmount);
    fields("glowWhite", glowWhite)("shine", shine);
    fields("cardBackCommon", cardBackCommon)("cardBackJackpot", cardBackJackpot);
    fields("cardBackSuperJackpot", cardBackSuperJackpot)("cardBackIconCommon", cardBackIconCommon);
    fields("cardBackIconJackpot", cardBackIconJackpot)("cardBackIconSuperJackpot", cardBackIconSuperJackpot);
    fields("imageSoftCurrency", imageSoftCurrency)("imageHardCurrency", imageHardCurrency);
}

void StratoConquestCard::OnCreate() {
    // The front faces backwards, so that it can be read once the card has turned.
    cardFrontContainer->SetLocalRotation(Engine::Quaternion::Euler(0, 180, 0));
    // The index is read at the time of the click, so a card that gets a new index later still
    // reports the right one.
    button->OnClick.Add([this] { OnClick(index); });
}

float StratoConquestCard::Width() const {
    const Engine::RectTransform* rect = Engine::RectTransform::Find(Owner());
    return rect ? rect->Width() : 0;
}

bool StratoConquestCard::Flipped() const {
    // The container alone isn't enough: one of the two fronts inside must be active too. FlipCard
    // sees to that before the turn starts.
    return cardFrontContainer->ActiveSelf() && (cardFront->ActiveSelf() || mineCardFront->ActiveSelf());
}

// Contents

void StratoConquestCard::SetupCardBack(std::string_view territoryType) {
    // The sound for a picked card that is no mine. An unknown territory type keeps this one, along
    // with the pictures that the back had before.
    sfxKey = ConquestCardSounds::RewardNormal;
    if (territoryType == Tower::TerritoryTypeCommon) {
        cardBack->SetPicture(cardBackCommon);
        cardBackIcon->SetPicture(cardBackIconCommon);
    } else if (territoryType == Tower::TerritoryTypeJackpot) {
        cardBack->SetPicture(cardBackJackpot);
        cardBackIcon->SetPicture(cardBackIconJackpot);
        sfxKey = ConquestCardSounds::RewardJackpot;
    } else if (territoryType == Tower::TerritoryTypeSuperJackpot) {
        cardBack->SetPicture(cardBackSuperJackpot);
        cardBackIcon->SetPicture(cardBackIconSuperJackpot);
        sfxKey = ConquestCardSounds::RewardSuperJackpot;
    }
    isMine = false;
    cardBackContainer->SetActive(true);
    cardFrontContainer->SetActive(false);
    glowWhite->Owner().SetActive(false);
    shine->Owner().SetActive(false);
}

void StratoConquestCard::SetupCardFront(const Consumable* consumable, int amount) {
    // The front keeps its previous contents in this case.
    if (!consumable) return Logger::LogError("[StratoConquestCard] Consumable is null");
    const ConsumableDisplayInfo& info = *consumable->consumableDisplayInfo;
    itemName->SetText(info.DisplayName());
    itemImage->SetPicture(info.Icon());
    itemAmount->SetText("x" + FormatUtils::FormatInteger(amount));
    glowImage->Owner().SetActive(info.Type() != ConsumableType::Enhancement);
    isMine = false;
}

void StratoConquestCard::SetupCardFront(const RewardCurrency& currency) {
    // Soft currency takes precedence. With 100 soft, the card shows 100 coins whatever the hard
    // amount is; with 0 soft and 5 hard, it shows 5 diamonds.
    const bool isHard = currency.soft < 1;
    itemName->SetText(CapitalText(isHard ? "diamonds" : "coins"));
    itemImage->SetPicture(isHard ? imageHardCurrency : imageSoftCurrency);
    itemAmount->SetText(FormatUtils::FormatInteger(isHard ? currency.hard : currency.soft));
    glowImage->Owner().SetActive(true);
    isMine = false;
}

// Both may be null. Without an overlay the animations leave out its fades, and without a container
// CenterSelectedCard makes the card the last sibling instead of giving it a new parent.
void StratoConquestCard::SetupStage(Engine::Image* overlay, Engine::Entity* container) {
    selectedCardOverlayImage = overlay;
    selectedCardContainer = container;
}

// Movement

Engine::Tween StratoConquestCard::Play(Engine::Sequence next) {
    // Two sequences at once would both write the card's position and rotation, so the old one has
    // to stop first.
    activeSequence.Kill();
    return activeSequence = next;
}

static float SlantOf(const Engine::Entity& card) {
    const float degrees = card.LocalRotation().EulerAngles().z;
    // Maps angles to the range from -180 to 180. A card tilted by -10 degrees may report 350, and
    // a rotation from there to 5 would then cover 345 degrees instead of 15.
    return degrees > 180 ? degrees - 360 : degrees;
}

Engine::Tween StratoConquestCard::RotateZ(float degrees, float seconds) {
    Engine::Entity& card = Owner();
    return Engine::Animate(
        card, [&card] { return SlantOf(card); },
        [&card](float z) { card.SetLocalRotation(Engine::Quaternion::Euler(0, 0, z)); }, degrees, seconds);
}

// Builds the flight without playing it, so that callers can still attach a callback or insert a
// fade before they pass it to Play.
Engine::Sequence StratoConquestCard::FlyToPlace() {
    Engine::Sequence flight;
    flight.Insert(0, Engine::MoveLocalY(Owner(), drawn.y, 0.5f).SetEase(Ease::InOutCubic));
    flight.Insert(0, Engine::MoveLocalX(Owner(), drawn.x, 0.36f).SetEase(Ease::InOutCirc));
    // Rotates too far at first, then settles.
    flight.Insert(0, RotateZ(5 * drawn.rotation, 0.18f).SetEase(Ease::InOutCubic));
    // Follows directly on the first rotation and ends together with the vertical move, at 0.5 s.
    // With a resting tilt of 4 degrees, the card first leans to 20 and then comes back to 4.
    flight.Insert(0.18f, RotateZ(drawn.rotation, 0.32f).SetEase(Ease::InOutSine));
    flight.Insert(0.1f, Engine::Scale(Owner(), drawn.scale, 0.35f).SetEase(Ease::InOutQuint));
    return flight;
}

void StratoConquestCard::PlayDrawCardAnimation() {
    // The starting pose comes first, so that the flight begins above or below the visible area,
    // upright and slightly enlarged, whatever state the card was in.
    Owner().SetLocalPosition({0, OffScreenCardYValue, 0});
    Owner().SetLocalRotation({});
    Owner().SetLocalScale({1.2f, 1.2f, 1.2f});
    cardBackContainer->SetActive(true);
    cardFrontContainer->SetActive(false);
    Engine::Sequence flight = FlyToPlace();
    flight.OnComplete([this] { CardsIdle(); });
    Play(flight);
    // Set before the event is sent for the same entity, so that the sound starts with this value.
    AudioManager::SetRtpcForEvent(AudioManager::RtpcStratoConquestCard, 0.1f, &Owner());
    AudioManager::SendAudioEvent(ConquestCardSounds::Appear, Owner());
}

void StratoConquestCard::CardsIdle() {
    constexpr float Depth = 30;
    Engine::Sequence bob;
    // Expects the card to be at drawn.y already, since each round starts and ends there: from 100
    // it goes to 70 and back.
    bob.Append(Engine::MoveLocalY(Owner(), drawn.y - Depth, IdleDuration / 2).SetEase(Ease::InOutSine));
    bob.Append(Engine::MoveLocalY(Owner(), drawn.y, IdleDuration / 2).SetEase(Ease::InOutSine));
    // Repeats until Play or a kill stops it. Waiting for its end with EndOfMotion would therefore
    // block until then.
    bob.SetLoops(-1);
    Play(bob);
}

void StratoConquestCard::PlayHideBombCardAnimation(float seconds) {
    // The idle loop writes the same height as the move below, so it must stop first.
    activeSequence.Kill();
    Engine::MoveLocalY(Owner(), OffScreenCardYValue, seconds).SetEase(Ease::InCubic).OnComplete([this] {
        Owner().SetActive(false);
    });
    if (selectedCardOverlayImage) Engine::Fade(*selectedCardOverlayImage, 0, seconds).SetEase(Ease::InCubic);
}

Engine::Routine StratoConquestCard::RepositionCard(float seconds) {
    // A single sequence, so that picking the card on its way stops the whole movement.
    Engine::Sequence way;
    // The target comes from drawn, so a new place must be stored there before this runs. The scale
    // stays as it is, unlike in FlyToPlace.
    way.Insert(0, Engine::MoveLocalX(Owner(), drawn.x, seconds));
    way.Insert(0, Engine::MoveLocalY(Owner(), drawn.y, seconds));
    way.Insert(0, RotateZ(drawn.rotation, seconds));
    way.OnComplete([this] { CardsIdle(); });
    co_await EndOfMotion(Play(way));
}

Engine::Routine StratoConquestCard::CenterSelectedCard() {
    AudioManager::SendAudioEvent(ConquestCardSounds::RevealDelay);
    // Read before the card gets another parent, because that may change its local position.
    const float x = Owner().LocalPosition().x, side = x > 0 ? -1.0f : 1.0f;
    if (selectedCardContainer) {
        Owner().SetParent(selectedCardContainer.Get());
    } else {
        Owner().SetAsLastSibling();
    }
    constexpr float Time = 0.4125f;
    Engine::Sequence swing;
    swing.Insert(0, Engine::Scale(Owner(), 1.3f, Time));
    swing.Insert(0, Engine::MoveLocalY(Owner(), 0, Time));
    // Swings outwards before it comes in. A card at x = 200 has side -1 and goes to 800 first; one
    // at -200 goes to -800. The tilt uses side as well, so both halves of the table mirror each
    // other.
    swing.Insert(0, Engine::MoveLocalX(Owner(), x - 600 * side, 0.1875f));
    swing.Insert(0.1875f, Engine::MoveLocalX(Owner(), 0, 0.375f).SetEase(Ease::InOutCirc));
    swing.Insert(0, RotateZ(14 * side, 0.075f));
    swing.Insert(0.075f, RotateZ(-37 * side, 0.2625f));
    // Ends at 0.7125 s, well after the rise and the scaling, so this step decides how long the
    // routine waits.
    swing.Insert(0.3375f, RotateZ(0, 0.375f));
    if (selectedCardOverlayImage) swing.Insert(0, Engine::Fade(*selectedCardOverlayImage, OverlayOnValue, Time));
    co_await EndOfMotion(Play(swing));
}

Engine::Routine StratoConquestCard::ReturnCenteredCard() {
    Engine::Sequence flight = FlyToPlace();
    // Lasts a little longer than the flight, which takes 0.5 s, so with an overlay the wait grows
    // to 0.55 s.
    if (selectedCardOverlayImage) flight.Insert(0, Engine::Fade(*selectedCardOverlayImage, 0, 0.55f));
    flight.SetEase(Ease::OutCubic);
    co_await EndOfMotion(Play(flight));
    CardsIdle();
    co_await Engine::NextFrame();
}

Engine::Routine StratoConquestCard::TurnCardIntoReward() {
    constexpr float Time = 0.3f;
    Engine::Sequence shrink;
    // The card stays active at scale 0. PlayDrawCardAnimation sets a visible scale again when the
    // card is dealt anew.
    shrink.Insert(0, Engine::Scale(Owner(), 0, Time).SetEase(Ease::InCubic));
    if (selectedCardOverlayImage) {
        shrink.Insert(0, Engine::Fade(*selectedCardOverlayImage, 0, Time));
        shrink.SetEase(Ease::InCubic);
    }
    co_await EndOfMotion(Play(shrink));
}

// Turning over

void StratoConquestCard::ShowFront(bool picked) {
    cardBackContainer->SetActive(false);
    cardFrontContainer->SetActive(true);
    // Cards that are revealed without being picked share one neutral sound, even if they are
    // mines.
    AudioManager::SendAudioEvent(!picked ? ConquestCardSounds::Reveal : isMine ? ConquestCardSounds::Bomb : sfxKey);
}

Engine::Tween StratoConquestCard::TurnOver(bool picked, float slant, float seconds) {
    Engine::Entity& card = Owner();
    return Engine::Tween(&card, seconds, {}, [this, &card, picked, slant](float share) {
        // The card is mirrored while it turns, so its tilt must change sign to look the same.
        const float z = picked ? slant * (1 - share) : slant * (1 - 2 * share);
        // With a slant of 8 degrees, a picked card goes from 8 to 0 and ends upright. Any other
        // card passes 0 halfway and ends at -8, which looks like 8 from its turned side.
        card.SetLocalRotation(Engine::Quaternion::Euler(0, 180 * share, z));
        // At half the turn the card stands edge-on, so the swap can't be seen. An update may skip
        // the exact middle, hence the comparison with >=, and Flipped keeps later updates from
        // repeating the swap and its sound.
        if (share >= 0.5f && !Flipped()) ShowFront(picked);
    });
}

void StratoConquestCard::AddShine(Engine::Sequence& reveal, float time) {
    constexpr float Way = 400;
    glowWhite->SetColor(Engine::Color::White);
    glowWhite->Owner().SetActive(true);
    Engine::Entity& streak = shine->Owner();
    streak.SetLocalPosition({-Way, streak.LocalPosition().y, streak.LocalPosition().z});
    streak.SetActive(true);
    // With a time of 0.8 s, the streak crosses the card from 0.4 s to 0.8 s, after the turn has
    // ended at 0.328 s. The glow takes on its colour from 0.2 s to 0.28 s and has faded by 0.56 s.
    // FlipCard may ease the sequence as a whole, which shifts these moments.
    reveal.Insert(0.5f * time, Engine::MoveLocalX(streak, Way, 0.5f * time));
    reveal.Insert(0.25f * time, Engine::Tint(*glowWhite, {0.9f, 0.7f, 0, 1}, 0.1f * time));
    reveal.Insert(0.35f * time, Engine::Tint(*glowWhite, {0.9f, 0.7f, 0, 0}, 0.35f * time));
    reveal.CallAt(time, [this] {
        glowWhite->Owner().SetActive(false);
        shine->Owner().SetActive(false);
    });
}

Engine::Routine StratoConquestCard::FlipCard(bool picked, const Action& action, bool withShine) {
    // Exactly one front is active from here on. If both were off, Flipped would stay false, and
    // TurnOver would call ShowFront again on each update.
    cardFront->SetActive(!isMine);
    mineCardFront->SetActive(isMine);
    // A reveal that was stopped before its final call may have left these two visible.
    glowWhite->Owner().SetActive(false);
    shine->Owner().SetActive(false);
    cardBackContainer->SetActive(true);
    cardFrontContainer->SetActive(false);

    const float time = !picked ? 0.65f : isMine ? 1 : 0.8f;
    // Remembered so that a mine, or a card that wasn't picked, returns to the size it had. A
    // picked reward grows to 1.7 and settles at 1.3 instead.
    const float scale = Owner().LocalScale().x;
    Engine::Sequence reveal;
    reveal.Insert(0, TurnOver(picked, SlantOf(Owner()), 0.41f * time));
    reveal.Insert(0, Engine::Scale(Owner(), picked ? 1.7f : scale, 0.25f * time).SetEase(Ease::OutCubic));
    reveal.Insert(0.25f * time,
                  Engine::Scale(Owner(), picked && !isMine ? 1.3f : scale, 0.3f * time).SetEase(Ease::InCubic));
    // Runs while the back is still showing, because the turn reaches its middle later. The lambda
    // holds its own copy of the action, so it doesn't depend on the caller's object.
    if (isMine && action) reveal.CallAt(0.1f * time, [this, action] { action(index); });
    if (withShine) AddShine(reveal, time);
    if (picked && selectedCardOverlayImage) {
        reveal.Insert(0, Engine::Fade(*selectedCardOverlayImage, OverlayMaxValue, 0.55f * time));
        // Ends at 1.25 times the chosen time, so a picked reward with an overlay keeps the routine
        // waiting for 1 s rather than 0.8 s.
        reveal.Insert(0.55f * time, Engine::Fade(*selectedCardOverlayImage, OverlayOnValue, 0.7f * time));
        reveal.SetEase(Ease::InCubic);
    }
    co_await EndOfMotion(Play(reveal));
}

}  // namespace Stratolance
