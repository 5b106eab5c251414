#pragma once

#include "engine/ui/Image.h"

namespace Engine {

/// Plays the frames of a GIF or sprite sheet in an endless loop.
class MovingImage : public RawImage {
public:
    /// `seconds` contains the duration of each frame.
    void SetFrames(std::vector<std::shared_ptr<Texture>> frames, std::vector<float> seconds);
    void SetFrames(const MovingPicture& picture);
    /// The sheet contains the frames in rows, starting at the top left.
    void SetSheet(std::shared_ptr<Texture> sheet, int columns, int rows, float framesPerSecond);
    /// Adapts the height to each frame, so that its proportions are kept.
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
