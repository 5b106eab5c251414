#pragma once

#include "engine/render/Texture.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Sprite.h"

namespace Engine {

/// Shows a picture: a shape of the style, an icon, a portrait. Without one it is a plain coloured rectangle.
class Image : public Graphic {
public:
    /// How the picture fills the rectangle.
    enum class Fit : uint8_t {
        Stretch,  // nine-sliced if the picture has borders
        Inside,   // whole, keeping its proportions
        Cover     // no gaps, keeping its proportions; what juts out is cut off
    };
    /// Which part shows while the fill amount is below 1.
    enum class Fill : uint8_t { None, Right, Left, Up, Down, Clockwise, CounterClockwise };

    const Sprite& GetPicture() const { return picture; }
    void SetPicture(Sprite value);
    void SetFit(Fit value);

    float FillAmount() const { return fillAmount; }
    /// From 0, nothing, to 1, everything. Fills to the right unless another way is set.
    void SetFillAmount(float value);
    void SetFill(Fill value);

    /// Makes the rectangle as large as the picture.
    void SetNativeSize();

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

/// Shows a texture as it is: a camera's view, a downloaded picture, a frame of a film.
class RawImage : public Graphic {
public:
    const std::shared_ptr<Texture>& GetTexture() const { return texture; }
    void SetTexture(std::shared_ptr<Texture> value);
    /// The part that is shown, in shares of the texture from its lower left corner. Beyond 0 to 1 it wraps as the
    /// texture says.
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
