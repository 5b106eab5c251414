#pragma once

#include "engine/render/Texture.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

namespace Engine {

/// Shows a picture, such as an icon or a portrait, or a shape that the UI's Style defines, such as a panel. Without a
/// picture, it is a plain coloured rectangle.
class Image : public Graphic {
public:
    /// How the picture fills the rectangle.
    enum class Fit : uint8_t {
        Stretch,  // fills the rectangle; borders of nine-sliced pictures keep their size
        Inside,   // shows the whole picture in its proportions
        Cover     // fills the rectangle in the picture's proportions and cuts off the rest
    };
    /// Direction in which the picture appears as the fill amount grows.
    enum class Fill : uint8_t { None, Right, Left, Up, Down, Clockwise, CounterClockwise };

    const Sprite& GetPicture() const { return picture; }
    void SetPicture(Sprite value);
    void SetFit(Fit value);

    float FillAmount() const { return fillAmount; }
    /// Visible fraction of the picture, from 0 to 1. It grows to the right unless SetFill sets another direction.
    void SetFillAmount(float value);
    void SetFill(Fill value);

    void OnDraw(Brush& brush) override;
    float PreferredWidth() override;
    float PreferredHeight(float width) override;
    void Describe(Fields& fields) override;

private:
    Sprite picture;
    Fit fit = Fit::Stretch;
    Fill fill = Fill::None;
    float fillAmount = 1;
};

/// Shows a texture, for example a camera's view, a downloaded picture or a frame of a video.
class RawImage : public Graphic {
public:
    const std::shared_ptr<Texture>& GetTexture() const { return texture; }
    void SetTexture(std::shared_ptr<Texture> value);
    /// The visible part of the texture, from 0 to 1, starting at the lower left corner. Outside this range, the
    /// texture's wrap mode applies.
    Rect UvRect() const { return uvRect; }
    void SetUvRect(Rect value);

    void OnDraw(Brush& brush) override;
    float PreferredWidth() override;
    float PreferredHeight(float width) override;

private:
    std::shared_ptr<Texture> texture;
    Rect uvRect{0, 0, 1, 1};
};

}  // namespace Engine
