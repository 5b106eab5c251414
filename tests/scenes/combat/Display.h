#pragma once

#include <deque>
#include <string>

#include "engine/render/Camera.h"
#include "engine/ui/Text.h"
#include "match/jets/JetSystemsController.h"

namespace Stratolance::Match {
class AutoShootSystem;
class CountermeasureComponent;
class MissileReloadComponent;
class TargetComponent;
}  // namespace Stratolance::Match

/// A jet as the display shows it: where it is drawn, and whose it is.
struct ShownJet {
    Stratolance::Match::JetSystemsController* jet;
    Engine::Entity* look;
    std::string name;
    bool friendly = false;
};

/// What a pilot sees over the picture: crosshair, targets, warnings, the jet's state and who shot down whom.
class CombatDisplay final : public Engine::Graphic {
public:
    static CombatDisplay& Show(Engine::Camera& camera);

    /// The first is the player's own.
    std::vector<ShownJet> jets;
    /// Of the player's stick, while the mouse moves it.
    std::optional<Engine::Vector2> cursor;
    int kills[2] = {};  // of the player's side and of the others

    void Report(const std::string& text, Engine::Color color);
    /// Large, for a moment.
    void Announce(const std::string& text);
    /// One of the player's bullets has struck.
    void ShowHit() { hitFlash = 1; }
    void SetHint(const std::string& text);
    /// Once a frame, when everything stands where it is drawn.
    void Refresh();

    void OnDraw(Engine::Brush& brush) override;

private:
    struct Notice {
        std::string text;
        Engine::Color color;
        float seconds;
    };

    Engine::Text& AddText(const char* style, Engine::Side dock, Engine::Vector2 size, Engine::Vector2 inset,
                          Engine::Side align);
    /// In the display's own units around its middle; nothing for what is behind the camera.
    std::optional<Engine::Vector2> PlaceOf(Engine::Vector3 point) const;
    void Write(Engine::Text& text, const std::string& value);
    void RefreshLabels();
    void RefreshNotices();

    void DrawCrosshair(Engine::Brush& brush);
    void DrawTarget(Engine::Brush& brush, const ShownJet& target, bool isLocked);
    void DrawPointer(Engine::Brush& brush, const ShownJet& target);
    void DrawWarnings(Engine::Brush& brush);
    void DrawState(Engine::Brush& brush);

    Engine::Ref<Engine::Camera> camera;
    Engine::Text *speed = nullptr, *height = nullptr, *score = nullptr, *hint = nullptr, *warning = nullptr,
                 *health = nullptr, *stores = nullptr, *center = nullptr;
    /// One for each jet.
    std::vector<Engine::Text*> labels;
    std::vector<Engine::Text*> noticeTexts;
    std::deque<Notice> notices;
    std::string announcement;
    float announcementSeconds = 0;
    float damageFlash = 0, hitFlash = 0, lastHealth = 0;
};
