/*
 * Shows the state of the fight on top of the picture. Refresh, once a frame, lets the timers run
 * down, writes the texts and asks for a redraw; OnDraw then paints bars, markers and arrows with
 * the Brush. Both read the list of jets, where the first is the player's own and the others are
 * possible targets. Report and Announce only store a message and its remaining seconds, which the
 * next refreshes show and use up. Positions on the canvas count from its middle, with y upwards.
 */
#include "scenes/combat/Display.h"

#include <algorithm>

#include "engine/base/Format.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Screen.h"
#include "match/jets/state/MissileComponent.h"
#include "match/jets/state/PhysicsComponent.h"
#include "match/jets/state/TargetComponent.h"
#include "match/jets/state/WeaponComponents.h"
#include "match/jets/weapons/AutoShootSystem.h"

using namespace Engine;
using namespace Stratolance::Match;

static const RegisterComponents<CombatDisplay> registered;

namespace {
constexpr Color Hostile = Color::Rgb(0xFF5A45), Friendly = Color::Rgb(0x5CC8FF), Plain = Color::Rgb(0xE9F4FF);
constexpr Color Warning = Color::Rgb(0xFFC23D), Good = Color::Rgb(0x54E08A);
// The crosshair marks the point this far ahead of the jet, and the marker for leading a target
// shows up to 1.15 times as far, at 1035.
constexpr float GunRange = 900;
}  // namespace

CombatDisplay& CombatDisplay::Show(Camera& camera) {
    Entity& root = Entity::Create("Display");
    auto& canvas = root.Add<Canvas>();
    // The markers cover the whole screen, so they must not catch what the pointer does.
    canvas.SetReceivesPointers(false);
    Entity& entity = Entity::Create("Markers", &root);
    RectTransform::Of(entity).Fill();
    auto& display = entity.Add<CombatDisplay>();
    display.camera = &camera;
    display.speed = &display.AddText("heading", Side::Bottom, {260, 50}, {-250, 44}, Side::Right);
    display.height = &display.AddText("heading", Side::Bottom, {260, 50}, {250, 44}, Side::Left);
    display.score = &display.AddText("heading", Side::Top, {600, 60}, {0, 24}, Side::Center);
    display.hint = &display.AddText("caption", Side::Bottom, {1700, 40}, {0, 8}, Side::Center);
    display.warning = &display.AddText("heading", Side::Top, {700, 60}, {0, 130}, Side::Center);
    display.center = &display.AddText("title", Side::Center, {1200, 80}, {0, 170}, Side::Center);
    display.health = &display.AddText("caption", Side::BottomLeft, {300, 36}, {48, 84}, Side::Left);
    display.stores = &display.AddText("caption", Side::BottomRight, {460, 36}, {48, 84}, Side::Right);
    // The number of these texts is also the limit that Report keeps. Their rows start 30 from the
    // top and are 42 apart, which has to match the dark bars in OnDraw.
    for (int i = 0; i < 5; ++i) {
        display.noticeTexts.push_back(
            &display.AddText("body", Side::TopRight, {700, 40}, {40, 30 + float(i) * 42}, Side::Right));
    }
    return display;
}

Text& CombatDisplay::AddText(const char* style, Side dock, Vector2 size, Vector2 inset, Side align) {
    Entity& entity = Entity::Create(style, &Owner());
    RectTransform::Of(entity).Dock(dock, size, inset);
    auto& text = entity.Add<Text>();
    text.SetStyle(style);
    text.SetAlign(align);
    text.SetWraps(false);
    // Names are shown as they are written, even if they look like a tag.
    text.SetTags(false);
    text.SetRaycastTarget(false);
    text.SetShadow(Color::Black.WithAlpha(0.6f), {0, -2});
    return text;
}

void CombatDisplay::Report(const std::string& text, Color color) {
    // The newest goes to the front, and all start with 6 seconds, so the one at the back has the
    // least time left. RefreshNotices relies on this order.
    notices.push_front({text, color, 6});
    if (notices.size() > noticeTexts.size()) notices.pop_back();
}
void CombatDisplay::Announce(const std::string& text) {
    announcement = text;
    announcementSeconds = 2.5f;
}
void CombatDisplay::SetHint(const std::string& text) {
    Write(*hint, text);
}
void CombatDisplay::Write(Text& text, const std::string& value) {
    // Most values stay the same from one frame to the next, and an unchanged text isn't set again.
    if (text.GetText() != value) text.SetText(value);
}

std::optional<Vector2> CombatDisplay::PlaceOf(Vector3 point) const {
    const Vector3 place = camera->WorldToViewport(point);
    // Points behind the camera have no place on the screen; projected anyway, they would show up
    // mirrored.
    if (place.z <= 0) return {};
    const Vector2 size = GetRect().Size();
    // The viewport goes from 0 to 1, the canvas from its middle: on a width of 1920, 0.75 becomes
    // 480.
    return Vector2{(place.x - 0.5f) * size.x, (place.y - 0.5f) * size.y};
}

void CombatDisplay::Refresh() {
    // The list must not be empty here. AirCombat fills it in Start, before the first refresh.
    const JetSystemsController& own = *jets[0].jet;
    const auto& physics = *own.Get<PhysicsComponent>();
    const HealthComponent& state = *own.healthComponent;
    const float seconds = GetWorld().Time().Delta();
    // Any loss of health starts the red flash anew, and it is gone after 0.4 seconds. Health that
    // rises, as after a return, doesn't set it off.
    if (state.health < lastHealth) damageFlash = 1;
    lastHealth = state.health;
    damageFlash = std::max(damageFlash - seconds * 2.5f, 0.0f);
    hitFlash = std::max(hitFlash - seconds * 6, 0.0f);
    announcementSeconds = std::max(announcementSeconds - seconds, 0.0f);

    // From metres a second to kilometres an hour: 100 becomes 360.
    Write(*speed, Format("{0:N0} km/h", int(Length(physics.velocity) * 3.6f)));
    Write(*height, Format("{0:N0} m", int(std::max(own.Owner().Position().y, 0.0f))));
    Write(*score, Format("{0}  :  {1}", kills[0], kills[1]));
    // Rounded up, so that a jet that is still alive with 0.4 % left reads 1 % and not 0.
    Write(*health, Format("{0} %", int(std::ceil(std::max(state.health, 0.0f) / state.maxHealth * 100))));
    const auto& flares = *own.Get<CountermeasureComponent>();
    Write(*stores, Format("Flares {0}", flares.amount));

    const auto& target = *own.Get<TargetableComponent>();
    const MissileComponent* missile = target.ClosestMissile();
    // Stays empty without a missile, which clears the line.
    std::string alarm;
    if (missile) alarm = Format("MISSILE  {0} m", int(Distance(missile->Owner().Position(), target.Position())));
    Write(*warning, alarm);
    // The colour changes six times a second, between red and yellow.
    warning->SetColor(int(GetWorld().Time().Now() * 6) % 2 ? Hostile : Warning);
    std::string message = announcementSeconds > 0 ? announcement : "";
    // While the jet is down, the countdown takes the place of an announcement.
    if (!state.IsAlive()) message = Format("Back in {0}", int(std::ceil(std::max(state.cooldown, 0.0f))));
    Write(*center, message);

    RefreshLabels();
    RefreshNotices();
    Redraw();
}

/// Names of those who are near, as long as they don't cover each other.
void CombatDisplay::RefreshLabels() {
    // Label i belongs to jets[i]. The first one is created for the sake of the numbering and stays
    // without a text.
    while (labels.size() < jets.size()) {
        labels.push_back(&AddText("caption", Side::Center, {260, 30}, {}, Side::Center));
    }
    auto distanceOf = [this](size_t index) { return Distance(jets[index].look->Position(), jets[0].look->Position()); };
    std::vector<size_t> nearest;
    for (size_t i = 1; i < jets.size(); ++i) nearest.push_back(i);
    // The nearest come first and take their places; a farther name that would cover one of them is
    // hidden.
    std::sort(nearest.begin(), nearest.end(), [&](size_t a, size_t b) { return distanceOf(a) < distanceOf(b); });
    std::vector<Vector2> taken;
    for (size_t index : nearest) {
        const ShownJet& jet = jets[index];
        Text& text = *labels[index];
        const auto place = PlaceOf(jet.look->Position());
        // Looks into place without a check, so it may only be called once place is known to be
        // there. The order of the conditions below sees to that.
        auto covers = [&](Vector2 other) {
            return std::fabs(place->x - other.x) < 200 && std::fabs(place->y - other.y) < 36;
        };
        // Friends are named up to 1500 away and enemies up to 4500, and only while they are alive.
        const bool shown = place && jet.jet->healthComponent->IsAlive() &&
                           distanceOf(index) < (jet.friendly ? 1500 : 4500) &&
                           std::none_of(taken.begin(), taken.end(), covers);
        text.Owner().SetActive(shown);
        if (!shown) continue;
        taken.push_back(*place);
        Write(text, Format("{0}  {1:0.0} km", jet.name, distanceOf(index) / 1000));
        text.SetColor((jet.friendly ? Friendly : Hostile).WithAlpha(0.9f));
        text.GetRect().SetAnchoredPosition(*place + Vector2{0, 52});
    }
}

void CombatDisplay::RefreshNotices() {
    for (Notice& notice : notices) notice.seconds -= GetWorld().Time().Delta();
    while (!notices.empty() && notices.back().seconds <= 0) notices.pop_back();
    for (size_t i = 0; i < noticeTexts.size(); ++i) {
        const bool shown = i < notices.size();
        // Rows without a notice are emptied, or an expired one would stay on the screen.
        Write(*noticeTexts[i], shown ? notices[i].text : "");
        // A notice fades during its last second: with 0.5 seconds left, it is half transparent.
        if (shown) noticeTexts[i]->SetColor(notices[i].color.WithAlpha(Clamp01(notices[i].seconds)));
    }
}

void CombatDisplay::OnDraw(Brush& brush) {
    // Drawing can come before the jets and the camera are set, so unlike Refresh this checks for
    // them.
    if (jets.empty() || !camera) return;
    const JetSystemsController& own = *jets[0].jet;
    if (damageFlash > 0) {
        const Rect area = brush.Area();
        const float depth = area.height * 0.22f;
        // One band at the top and one at the bottom, each 22 % of the height, strongest at the
        // border of the screen and clear towards the middle.
        const Color edge = Hostile.WithAlpha(0.55f * damageFlash), clear = Hostile.WithAlpha(0);
        brush.Fill({area.x, area.Top() - depth, area.width, depth}, clear, edge);
        brush.Fill({area.x, area.y, area.width, depth}, edge, clear);
    }
    // Without a living jet there is nothing to aim with or to warn of; only the bars and the
    // notices remain.
    if (own.healthComponent->IsAlive()) {
        const auto& aim = *own.Get<TargetComponent>();
        for (size_t i = 1; i < jets.size(); ++i) {
            if (!jets[i].jet->healthComponent->IsAlive()) continue;
            // The first condition keeps a missing target from counting as equal to a missing
            // component.
            const bool isLocked = aim.CurrentTarget() && aim.CurrentTarget() == jets[i].jet->Get<TargetableComponent>();
            DrawTarget(brush, jets[i], isLocked);
        }
        DrawCrosshair(brush);
        DrawWarnings(brush);
    }
    DrawState(brush);
    const Rect area = brush.Area();
    for (size_t i = 0; i < notices.size(); ++i) {
        const float opacity = 0.35f * Clamp01(notices[i].seconds);
        brush.Fill({area.Right() - 480, area.Top() - 68 - float(i) * 42, 460, 38}, Color::Black.WithAlpha(opacity));
    }
}

void CombatDisplay::DrawCrosshair(Brush& brush) {
    const Entity& look = *jets[0].look;
    // Follows the nose of the jet and not the middle of the screen, so the crosshair wanders when
    // the camera lags or turns. Out of view, it isn't drawn at all.
    const auto place = PlaceOf(look.Position() + look.Forward() * GunRange);
    if (!place) return;
    const Color color = Plain.WithAlpha(0.9f);
    brush.Ring(*place, 26, 2.5f, color);
    brush.Disc(*place, 2.5f, color);
    // Marks to the right, to the left and below; the top stays open.
    for (Vector2 way : {Vector2{1, 0}, {-1, 0}, {0, -1}}) brush.Line(*place + way * 26, *place + way * 40, 2.5f, color);
    if (hitFlash > 0) {
        for (Vector2 way : {Vector2{1, 1}, {1, -1}, {-1, -1}, {-1, 1}}) {
            brush.Line(*place + way * 9, *place + way * 19, 3.5f, Hostile.WithAlpha(hitFlash));
        }
    }
    if (!cursor) return;
    // Where the mouse holds the stick
    const Vector2 hand = *cursor * (GetRect().Height() * 0.18f);
    // The line starts 30 away from the middle. With the hand closer than that, both ends meet and
    // no line is left.
    brush.Line(Normalized(hand) * std::min(30.0f, Length(hand)), hand, 1.5f, Plain.WithAlpha(0.25f));
    brush.Disc(hand, 6, Plain.WithAlpha(0.6f));
}

void CombatDisplay::DrawTarget(Brush& brush, const ShownJet& target, bool isLocked) {
    const auto place = PlaceOf(target.look->Position());
    // Within 70 of the edge a target counts as out of sight. Enemies then get an arrow and friends
    // get nothing.
    const Vector2 half = GetRect().Size() / 2 - Vector2{70, 70};
    if (!place || std::fabs(place->x) > half.x || std::fabs(place->y) > half.y) {
        if (!target.friendly) DrawPointer(brush, target);
        return;
    }
    if (target.friendly) {
        // A small angle above the jet, pointing down at it.
        brush.Line(*place + Vector2{-10, 30}, *place + Vector2{0, 22}, 3, Friendly);
        brush.Line(*place + Vector2{10, 30}, *place + Vector2{0, 22}, 3, Friendly);
        return;
    }
    const JetSystemsController& own = *jets[0].jet;
    const float distance = Distance(target.look->Position(), jets[0].look->Position());
    // The frame shrinks with the distance: 30 at 500, at most 60 from 250 inwards, and no less
    // than 16 from about 940 outwards.
    const float size = Clamp(15000 / std::max(distance, 1.0f), 16.0f, 60.0f), corner = size * 0.4f;
    const Color color = Hostile.WithAlpha(isLocked ? 1 : 0.75f);
    // Each pair of signs picks a corner of the frame, and the two lines run from there back
    // towards the middle.
    for (Vector2 side : {Vector2{1, 1}, {1, -1}, {-1, -1}, {-1, 1}}) {
        const Vector2 at = *place + side * size;
        brush.Line(at, at - Vector2{side.x * corner, 0}, 3, color);
        brush.Line(at, at - Vector2{0, side.y * corner}, 3, color);
    }
    const float health = Clamp01(target.jet->healthComponent->health / target.jet->healthComponent->maxHealth);
    brush.Fill({place->x - size, place->y - size - 10, size * 2, 4}, Color::Black.WithAlpha(0.4f));
    brush.Fill({place->x - size, place->y - size - 10, size * 2 * health, 4}, Hostile);
    if (isLocked) {
        const auto& aim = *own.Get<TargetComponent>();
        // The arc closes as the lock proceeds: 1 of 2 seconds gives half a circle. A time of zero
        // counts as locked at once and isn't divided by.
        const float share = aim.timeToLock > 0 ? Clamp01(aim.timeLocking / aim.timeToLock) : 1;
        brush.Arc(*place, size * 1.55f, 4, 0, 360 * share, share < 1 ? Warning : Hostile);
        if (share >= 1) brush.Ring(*place, size * 1.8f, 2, Hostile.WithAlpha(0.7f));
    }
    // Where to aim the gun
    const auto& assist = *own.Get<AutoShootSystem>();
    // Past the reach of the gun, leading the target is of no use.
    if (distance > GunRange * 1.15f) return;
    const auto lead = PlaceOf(assist.GetLeadingPosition(*target.jet->Get<TargetableComponent>()));
    if (!lead) return;
    brush.Line(*place, *lead, 1.5f, Warning.WithAlpha(0.5f));
    brush.Ring(*lead, 11, 3, Warning);
    brush.Disc(*lead, 3, Warning);
}

/// At the edge of the screen, towards an enemy who is out of sight.
void CombatDisplay::DrawPointer(Brush& brush, const ShownJet& target) {
    const Entity& eye = camera->Owner();
    const Vector3 way = target.look->Position() - eye.Position();
    if (Length(way) > 3500) return;
    // Only the sideways and upward parts count, so the arrow points the right way for enemies
    // behind the camera too. One exactly ahead or behind has no direction and gets no arrow.
    const Vector2 direction = Normalized(Vector2{Dot(way, eye.Right()), Dot(way, eye.Up())});
    if (direction == Vector2{}) return;
    // The tips lie on a circle around the middle, and side is the direction turned by a quarter,
    // for the two arms of the arrow.
    const Vector2 tip = direction * (GetRect().Height() * 0.41f), side{-direction.y, direction.x};
    // The arrow pales with distance, from 0.95 close by to 0.3 at 3500, where it ends.
    const Color color = Hostile.WithAlpha(Lerp(0.95f, 0.3f, Length(way) / 3500));
    brush.Line(tip, tip - direction * 22 + side * 13, 4, color);
    brush.Line(tip, tip - direction * 22 - side * 13, 4, color);
}

void CombatDisplay::DrawWarnings(Brush& brush) {
    const auto& target = *jets[0].jet->Get<TargetableComponent>();
    const Entity& eye = camera->Owner();
    for (const MissileComponent* missile : target.TargetingMissiles()) {
        const Vector3 way = missile->Owner().Position() - eye.Position();
        const Vector2 direction = Normalized(Vector2{Dot(way, eye.Right()), Dot(way, eye.Up())});
        // With x before y, the angle counts from the top and grows to the right: a missile on the
        // right gives 90.
        const float angle = std::atan2(direction.x, direction.y) * RadiansToDegrees;
        // Grows from 0 at 1800 to 1 at the camera. At 900 it is 0.5, which makes the arc 10 wide
        // with an opacity of 0.75.
        const float near = Clamp01(1 - Length(way) / 1800);
        brush.Arc({}, GetRect().Height() * 0.36f, 6 + 8 * near, angle - 16, angle + 16,
                  Hostile.WithAlpha(0.5f + 0.5f * near));
    }
}

void CombatDisplay::DrawState(Brush& brush) {
    const JetSystemsController& own = *jets[0].jet;
    const HealthComponent& state = *own.healthComponent;
    const Rect area = brush.Area();
    const float share = Clamp01(state.health / state.maxHealth);
    const Color dark = Color::Black.WithAlpha(0.35f);
    const Rect bar{area.x + 48, area.y + 60, 340, 16};
    brush.Fill(bar, dark);
    // Red below 30 %, yellow below 60 %, green from there on.
    brush.Fill({bar.x, bar.y, bar.width * share, bar.height}, share < 0.3f ? Hostile : share < 0.6f ? Warning : Good);

    // A box for each launcher fills up while it is reloaded.
    const auto& charges = own.Get<MissileReloadComponent>()->charges;
    // The charges keep their times in ticks, so the current time is turned into ticks as well.
    const auto now = float(NetTime::Now().time / Stratolance::Match::Clock::DeltaTime);
    for (size_t i = 0; i < charges.size(); ++i) {
        // The boxes go from right to left, with a gap of 12 between them.
        const Rect box{area.Right() - 48 - 100 - float(i) * 112, area.y + 60, 100, 16};
        const auto from = float(charges[i].startTick), to = float(charges[i].readyTick);
        // Started at tick 100 and ready at 300, a charge is a quarter full at 150. Once the ready
        // tick has come it counts as full, whatever its start was.
        const float ready = to > now ? Clamp01((now - from) / std::max(to - from, 1.0f)) : 1;
        brush.Fill(box, dark);
        brush.Fill({box.x, box.y, box.width * ready, box.height}, ready < 1 ? Warning : Friendly);
    }

    const auto& physics = *own.Get<PhysicsComponent>();
    const Rect power{area.Center().x - 100, area.y + 60, 200, 8};
    brush.Fill(power, dark);
    brush.Fill({power.x, power.y, power.width * Clamp01(physics.thrust), power.height}, Plain.WithAlpha(0.8f));
}
