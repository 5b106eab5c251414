/*
 * Plays an animation either from separate textures or from the cells of one sheet. SetFrames and
 * SetSheet restart at frame 0; OnFrame then counts time and calls Show, which picks the texture
 * and the part of it to display. More than one cell in columns times rows is what marks a sheet.
 */
#include "engine/ui/MovingImage.h"

#include "engine/render/PictureFile.h"

#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<MovingImage> registered;
}

void MovingImage::SetFrames(std::vector<std::shared_ptr<Texture>> textures, std::vector<float> times) {
    frames = std::move(textures);
    seconds = std::move(times);
    // Missing durations become 0.1 seconds and surplus ones are dropped, so that OnFrame can use
    // one index for both lists.
    seconds.resize(frames.size(), 0.1f);
    columns = rows = 1;
    frame = 0;
    time = 0;
    Show();
}

void MovingImage::SetFrames(const MovingPicture& picture) {
    std::vector<std::shared_ptr<Texture>> textures;
    std::vector<float> times;
    for (auto& one : picture.frames) {
        textures.push_back(MakeTexture(one.picture));
        times.push_back(one.seconds);
    }
    SetFrames(std::move(textures), std::move(times));
}

void MovingImage::SetSheet(std::shared_ptr<Texture> sheet, int sheetColumns, int sheetRows, float framesPerSecond) {
    columns = std::max(sheetColumns, 1);
    rows = std::max(sheetRows, 1);
    frames = {std::move(sheet)};
    seconds = {framesPerSecond > 0 ? 1 / framesPerSecond : 0};
    frame = 0;
    time = 0;
    Show();
}

void MovingImage::SetKeepRatio(bool value) {
    keepRatio = value;
    Show();
}

void MovingImage::Show() {
    if (frames.empty()) return SetTexture(nullptr);
    bool sheet = columns * rows > 1;
    SetTexture(frames[sheet ? 0 : size_t(frame)]);
    int cell = sheet ? frame : 0;
    float width = 1 / float(columns), height = 1 / float(rows);
    // Rows count from the top, but v grows upwards. With 4 columns and 2 rows, frame 5 is column 1
    // of row 1, so x is 0.25 and y is 1 - 2 * 0.5 = 0.
    SetUvRect({float(cell % columns) * width, 1 - float(cell / columns + 1) * height, width, height});
    if (!keepRatio || !GetTexture()) return;
    float proportions = PreferredHeight(0) / std::max(PreferredWidth(), 1.0f);
    GetRect().SetHeight(GetRect().Width() * proportions);
}

void MovingImage::OnFrame() {
    int count = columns * rows > 1 ? columns * rows : int(frames.size());
    if (count < 2 || frames.empty()) return;
    time += GetWorld().Time().Delta();
    // Without the tolerance, a sum of frame times that rounds to just below the duration would
    // hold the frame for one update longer.
    if (time < seconds[columns * rows > 1 ? 0 : size_t(frame)] - 1e-5f) return;
    time = 0;
    frame = (frame + 1) % count;
    Show();
}

}  // namespace Engine
