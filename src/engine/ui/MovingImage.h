#pragma once

#include "engine/ui/Image.h"

namespace Engine {

/// Shows the frames of a GIF or of a sprite sheet, one after the other, forever.
class MovingImage : public RawImage {
public:
    void SetFrames(std::vector<std::shared_ptr<Texture>> frames, std::vector<float> seconds);
    void SetFrames(const MovingPicture& picture);
    /// Frames lie in rows from the top left.
    void SetSheet(std::shared_ptr<Texture> sheet, int columns, int rows, float framesPerSecond);
    /// Changes the height with each frame so that its proportions stay.
    void SetKeepRatio(bool value);
    int Frame() const { return frame; }

    void OnFrame() override;

private:
    void Show();

    std::vector<std::shared_ptr<Texture>> frames;
    std::vector<float> seconds;
    int columns = 1, rows = 1, frame = 0;
    float time = 0;
    bool keepRatio = false;
};

}  // namespace Engine
