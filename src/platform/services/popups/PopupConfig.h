#pragma once

#include <memory>
#include <optional>

#include "platform/services/popups/Popup.h"

namespace Engine {
class Entity;
}

/// A popup's page as its renderer builds it: a tree of rectangles and what they show. Lengths and colours stand as the
/// page has them.
namespace Harrowen::Platform::Popups {

/// Something that an object shows or does.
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
    /// A part of the parent's size, or as many units as the reference size has; -1 when nothing usable was given.
    float Length = -1;

    bool operator==(const SizeLength&) const = default;
};

struct SizeData {
    SizeLength x, y;
};

struct SizeConfig {
    std::string Width, Height, MaxWidth, MaxHeight;

    /// The reference is what "vw" and "vh" count in; without it they give nothing. Throws std::invalid_argument for a
    /// length that is no number.
    static SizeLength ParseSize(const std::string& raw, float referenceWidth, float referenceHeight);
    SizeData GetSize(float referenceWidth, float referenceHeight) const;
    SizeData GetMaxSize(float referenceWidth, float referenceHeight) const;
};

struct PositionConfig {
    std::string X, Y;

    struct Place {
        float x, y;
    };
    /// As parts of the parent's size, -1 where none is given. Throws std::invalid_argument for what is no number.
    Place GetPosition() const;
};

struct TextShadowConfig {
    /// On all sides, instead of a shadow on one.
    bool Outline = false;
    float X = 0, Y = 0;
    std::string Color;
};

struct LabelConfig : ComponentConfig {
    FontConfig Font;
    std::optional<TextShadowConfig> TextShadow;
    std::string Text;
    /// "top", "middle" or "bottom"; "left", "center" or "right".
    std::string VerticalAlignment, HorizontalAlignment;
};

/// Counts down.
struct TimerConfig final : LabelConfig {
    std::string endDateTime;
    int countdownTime = 0;  // seconds
    std::string endTimeBehavior, timerFormat;
};

struct ImageConfig : ComponentConfig {
    /// A file in the popup's folder, or a web address.
    std::string Location;
    /// The height follows the picture.
    bool KeepRatio = false;
    /// The file's bytes, once they are loaded.
    std::string Data;
};

struct GifConfig final : ImageConfig {};

struct ButtonConfig final : ComponentConfig {
    /// "url" or "event".
    std::string Action;
    std::string Event;
    bool Disabled = false;
    std::string Name;
};

struct VideoConfig final : ComponentConfig {
    std::string url;
};

/// Made by a renderer of the game's own.
struct CustomConfig final : ComponentConfig {
    Texts Attributes;
    std::string TagName, InternalText;

    /// Null when the element names none.
    const std::string* CustomRendererKey() const { return Attributes.Find("custom-renderer"); }
};

struct ObjectConfig {
    /// Of the HTML element; empty for a run of text.
    std::string TagName;
    std::vector<std::unique_ptr<ComponentConfig>> Components;
    PositionConfig Position;
    SizeConfig Size;
    float Rotation = 0;  // degrees, counter-clockwise
    std::vector<ObjectConfig> Objects;
    std::string VerticalAlign, HorizontalAlign;
};

struct PopupConfig {
    std::vector<ObjectConfig> Objects;
};

/// Of the game, for elements that name it.
class ICustomObjectRenderer {
public:
    virtual ~ICustomObjectRenderer() = default;
    virtual void Create(const CustomConfig& config, Engine::Entity& parent) = 0;
};

}  // namespace Harrowen::Platform::Popups
