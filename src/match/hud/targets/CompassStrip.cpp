/*
 * Draws a compass band that slides sideways as the heading changes. OnCreate lays out one wide
 * strip of marks and texts around the middle of its owner and stores where the texts stand;
 * SetHeading then shifts the whole strip and fades texts near the ends. Both measure with
 * UnitsPerDegree, so the stored places fit later shifts as long as the owner keeps its width.
 */
#include "engine/ui/Brush.h"
#include "libs/localization/LocalizationManager.h"
#include "match/hud/targets/TargetScreen.h"

namespace Stratolance::Match {
namespace {

/// Compass marks every 5 degrees, with longer ones every 15.
class CompassMarks final : public Engine::Graphic {
public:
    void OnDraw(Engine::Brush& brush) override {
        constexpr int Step = 5, Long = 15;
        const Engine::Rect area = brush.Area();
        for (int degrees = 0; degrees <= CompassDegrees; degrees += Step) {
            const float x = area.x + area.width * float(degrees) / CompassDegrees;
            // Counting starts at the left end of the strip, which stands for -270 degrees. That is
            // a multiple of 15 too, so the long marks line up with the headings.
            const bool isLong = degrees % Long == 0;
            const float height = area.height * (isLong ? 0.3f : 0.16f);
            brush.Fill({x - 1, area.y, 2, height}, Engine::Color::White.WithAlpha(isLong ? 0.9f : 0.5f));
        }
    }
    /// A full circle, plus a quarter on each end that is visible when the heading is near south.
    static constexpr int CompassDegrees = 540;
};
const Engine::RegisterComponents<CompassStrip, CompassMarks> registered;

}  // namespace

float CompassStrip::UnitsPerDegree() const {
    return Engine::RectTransform::Of(Owner()).Width() / degreesShown;
}

void CompassStrip::OnCreate() {
    constexpr int Whole = CompassMarks::CompassDegrees, BetweenTexts = 30;
    const float width = UnitsPerDegree() * Whole, height = Engine::RectTransform::Of(Owner()).Height();
    strip->Dock(Engine::Side::Center, {width, height});
    auto& marks = strip->Owner().Add<CompassMarks>();
    marks.SetRaycastTarget(false);
    for (int degrees = -Whole / 2; degrees <= Whole / 2; degrees += BetweenTexts) {
        // Adding two full turns keeps the left side of % positive: -270 becomes 450 % 360 = 90,
        // and directions[90 / 90] is east.
        const int heading = (degrees + 720) % 360;
        Engine::Entity& entity = Engine::Entity::Create("Heading", &strip->Owner());
        Engine::RectTransform::Of(entity).Dock(Engine::Side::Center, {80, height * 0.6f},
                                               {float(degrees) * UnitsPerDegree(), height * 0.2f});
        auto& text = entity.Add<Engine::Text>();
        const char* directions[] = {"compassNorth", "compassEast", "compassSouth", "compassWest"};
        text.SetText(heading % 90 == 0 ? Dravo::LocalizationManager::GetLocalizedString(directions[heading / 90])
                                       : std::to_string(heading));
        text.SetStyle(heading % 90 == 0 ? "sky-strong" : "sky-small");
        text.SetAlign(Engine::Side::Center);
        text.SetRaycastTarget(false);
        headings.push_back({&text, float(degrees) * UnitsPerDegree()});
    }
}

void CompassStrip::SetHeading(float degrees) {
    // The strip moves against the turn, by the shorter way round: a heading of 350 counts as -10
    // and shifts it to the right.
    const float middle = -Engine::DeltaAngle(0, degrees) * UnitsPerDegree();
    strip->SetAnchoredPosition({middle, 0});
    // Fade texts out before the ends of the strip cut them off.
    constexpr float TextWidth = 50;
    const float half = Engine::RectTransform::Of(Owner()).Width() / 2;
    for (const Heading& heading : headings) {
        const float toEnd = half - std::abs(middle + heading.place);
        // Opaque from 50 units before the end and gone at 25: 40 units give 2 * 40 / 50 - 1 = 0.6.
        heading.text->SetAlpha(Engine::Clamp01(2 * toEnd / TextWidth - 1));
    }
}

}  // namespace Stratolance::Match
