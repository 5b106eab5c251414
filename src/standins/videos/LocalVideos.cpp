/*
 * Plays the part of a video provider by showing a picture with a countdown. LocalVideos registers
 * a device class, and the game's calls arrive in OnCall. Show makes a new VideoCard for each video
 * and turns its events into calls to the listener, which "initialize" must have set before.
 */
#include "standins/videos/LocalVideos.h"

#include <cmath>

#include "engine/ui/Canvas.h"
#include "engine/ui/MakeView.h"
#include "engine/world/World.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance {

// Not read anywhere here; it exists for what its constructor does.
const Engine::RegisterComponents<VideoCard> registered;

// VideoCard

void VideoCard::Describe(Engine::Fields& fields) {
    fields("picture", picture)("progressFill", progressFill)("timeText", timeText)("closeButton", closeButton);
}

void VideoCard::OnCreate() {
    closeButton->OnClick.Add([this] { Close(); });
}

// The elapsed time isn't reset, so a card is good for one video.
void VideoCard::Play(const std::string& shown, float seconds) {
    picture->SetPicture(shown);
    length = seconds;
}

void VideoCard::OnFrame() {
    // Takes the keyboard focus, so that the back key closes this card and not the screen below.
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    if (input.Selected() != &Owner()) input.Select(&Owner());
    // Unscaled time keeps the countdown independent of the game's time scale.
    elapsed += GetWorld().Time().UnscaledDelta();
    const float left = std::max(length - elapsed, 0.0f);
    progressFill->SetFillAmount(std::min(elapsed / length, 1.0f));
    // Rounds up, so 0.2 seconds left still show as 1 and the number never reads 0 before the
    // reward.
    timeText->SetText(left > 0 ? Dravo::LocalizationManager::GetLocalizedString("videoRewardIn", int(std::ceil(left)))
                               : Dravo::LocalizationManager::GetLocalizedString("videoRewardReady"));
    // The card stays open after the countdown and comes here every frame; the exchange lets the
    // reward through once.
    if (left == 0 && !std::exchange(rewarded, true)) OnRewarded();
}

bool VideoCard::OnKey(const Engine::KeyEvent& key) {
    if (key.key != Engine::KeyEvent::Key::Back) return false;
    Close();
    return true;
}

// OnClosed comes last, when the card is already inactive. It is sent with or without a reward
// before it.
void VideoCard::Close() {
    Owner().Destroy();
    Owner().SetActive(false);
    OnClosed();
}

// LocalVideos

LocalVideos::LocalVideos() : shownVideos(size_t(Engine::World::Current().Randoms().Range(0, 1000))) {
    // The device keeps this function, so it holds a Ref and returns null JSON once the object is
    // gone.
    Engine::Device::Current().SetClass(
        LocalVideosData::Data().deviceClass,
        [self = Engine::Ref(this)](std::string_view method, const std::vector<Engine::Json>& arguments,
                                   const Engine::DeviceListener& newListener) {
            return self ? self->OnCall(method, arguments, newListener) : Engine::Json();
        });
}

// Unknown methods, and those without a result, return null JSON.
Engine::Json LocalVideos::OnCall(std::string_view method, const std::vector<Engine::Json>& arguments,
                                 const Engine::DeviceListener& newListener) {
    if (method == "initialize") {
        listener = newListener;
        listener("onInitialized", {});
        listener("onAvailabilityChanged", {{{"available", "true"}}});
    } else if (method == "getVersion") {
        return "LocalVideos 1";
    } else if (method == "isVideoAvailable") {
        return bool(listener);
    } else if (method == "showVideo") {
        Show(arguments.at(0).get<std::string>());
    }
    return {};
}

void LocalVideos::Show(const std::string& placement) {
    constexpr int OverEverything = 5000;
    const LocalVideosData& data = LocalVideosData::Data();
    const Engine::Json facts = {{"placement", placement}, {"adNetwork", "local"}, {"instanceName", placement}};
    VideoCard& card = Engine::MakeView<VideoCard>();
    Engine::World::Current().GetScenes().Keep(card.Owner());
    card.Owner().GetInChildren<Engine::Canvas>(true)->SetSortingOrder(OverEverything);
    // With 3 pictures, a counter of 7 shows index 1, then 8 shows 2 and 9 shows 0. The check for
    // an empty list also avoids a modulo by zero.
    card.Play(data.pictures.empty() ? "" : data.pictures[shownVideos++ % data.pictures.size()], data.seconds);
    // Drops the subscriptions to the previous card. The new ones are made before the card becomes
    // active, and they copy the facts because the events come after Show has returned.
    subscriptions.Clear();
    subscriptions += card.OnRewarded.Subscribe([this, facts] { listener("onRewarded", {facts}); });
    subscriptions += card.OnClosed.Subscribe([this, facts] { listener("onClosed", {facts}); });
    card.Owner().SetActive(true);
    listener("onOpened", {facts});
    listener("onImpression", {facts});
}

}  // namespace Stratolance
