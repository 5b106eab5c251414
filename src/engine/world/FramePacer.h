#pragma once

namespace Engine {

class World;

/// Decides when the next frame of a world that follows real time begins. Frames keep the chosen rate exactly, even if
/// the thread wakes up late. If a display is a little slower, they keep the display's rate instead: otherwise it would
/// show some images twice.
class FramePacer {
public:
    static FramePacer& Of(World& world);

    /// Call it after showing an image, with the seconds for which the display made the game wait.
    void HandleDisplayWait(double seconds) { waited = seconds; }
    /// Returns the time at which the next frame is due. Call it once a frame, with the current time in seconds and the
    /// frames per second.
    double NextFrame(double now, int rate);

private:
    double due = 0, waited = 0;
};

}  // namespace Engine
