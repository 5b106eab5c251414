#pragma once

#include <list>
#include <memory>
#include <optional>

#include "engine/ui/Sprite.h"
#include "platform/services/popups/Popup.h"

namespace Engine {
class Entity;
}

/// A popup's page in the form that the renderer needs: a tree of rectangles with their content. Lengths and colours are
/// strings, as written in the page.
namespace Harrowen::Platform::Popups {

/// Base class for everything that an object can show or do.
struct ComponentConfig {
    virtual ~ComponentConfig() = default;
};

struct FontConfig {
    std::string Family;
    float Size = 0;  // points
    std::string Color;
    bool Bold = false;
};

enum class LengthType { Percentage, Fixed };

struct SizeLength {
    LengthType Type = LengthType::Percentage;
    /// Fraction of the parent's size for Percentage, otherwise UI units. -1 if the page gives no usable length.
    float Length = -1;

    bool operator==(const SizeLength&) const = default;
};

struct SizeData {
    SizeLength x, y;
};

struct SizeConfig {
    std::string Width, Height, MaxWidth, MaxHeight;

    /// Converts a length such as "50%" or "20vw". "vw" and "vh" are relative to the page's size, which is the reference
    /// size. If it is -1, such lengths are ignored. Throws std::invalid_argument if the length isn't a number.
    static SizeLength ParseSize(const std::string& raw, float referenceWidth, float referenceHeight);
    SizeData GetSize(float referenceWidth, float referenceHeight) const;
    SizeData GetMaxSize(float referenceWidth, float referenceHeight) const;
};

struct PositionConfig {
    std::string X, Y;

    struct Place {
        float x, y;
    };
    /// Returns fractions of the parent's size, or -1 for a missing value. Throws std::invalid_argument if a value isn't
    /// a number.
    Place GetPosition() const;
};

struct TextShadowConfig {
    /// True if the text has an outline on all sides instead of a shadow on one side.
    bool Outline = false;
    float X = 0, Y = 0;
    std::string Color;
};

struct LabelConfig : ComponentConfig {
    FontConfig Font;
    std::optional<TextShadowConfig> TextShadow;
    std::string Text;
    /// VerticalAlignment is "top", "middle" or "bottom", and HorizontalAlignment is "left", "center" or "right".
    std::string VerticalAlignment, HorizontalAlignment;
};

/// A text that shows a countdown.
struct TimerConfig final : LabelConfig {
    std::string endDateTime;
    int countdownTime = 0;  // seconds
    std::string endTimeBehavior, timerFormat;
};

struct ImageConfig : ComponentConfig {
    /// File name in the popup's folder, or a web address.
    std::string Location;
    /// Whether the picture's proportions determine its height.
    bool KeepRatio = false;
    /// The decoded picture: one frame, or several for a GIF. Null until it is loaded.
    std::shared_ptr<const Engine::MovingPicture> Data;
};

struct GifConfig final : ImageConfig {};

struct ButtonConfig final : ComponentConfig {
    /// "url" for a web link, "event" for any other link.
    std::string Action;
    std::string Event;
    bool Disabled = false;
    std::string Name;
};

struct VideoConfig final : ComponentConfig {
    std::string url;
};

/// An element that is drawn by one of the game's own renderers.
struct CustomConfig final : ComponentConfig {
    Texts Attributes;
    std::string TagName, InternalText;

    /// Null if the element names no renderer.
    const std::string* CustomRendererKey() const { return Attributes.Find("custom-renderer"); }
};

struct ObjectConfig {
    /// Name of the HTML element. Empty for a text.
    std::string TagName;
    std::vector<std::unique_ptr<ComponentConfig>> Components;
    PositionConfig Position;
    SizeConfig Size;
    float Rotation = 0;  // degrees, counter-clockwise
    std::list<ObjectConfig> Objects;
    std::string VerticalAlign, HorizontalAlign;
};

struct PopupConfig {
    std::list<ObjectConfig> Objects;
};

/// Implemented by the game to draw custom elements of popup pages. Each element names the renderer that draws it.
class ICustomObjectRenderer {
public:
    virtual ~ICustomObjectRenderer() = default;
    virtual void Create(const CustomConfig& config, Engine::Entity& parent) = 0;
};

}  // namespace Harrowen::Platform::Popups
