#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Image.h"

namespace Engine {

/// Turns a film into pictures.
class IVideoDecoder {
public:
    virtual ~IVideoDecoder() = default;
    virtual double Duration() const = 0;
    /// The picture for a time, the same one as before if nothing has changed; null while there is none yet.
    virtual std::shared_ptr<Texture> FrameAt(double seconds) = 0;
};
/// Throws when it can't open the address.
using VideoOpener = std::function<std::unique_ptr<IVideoDecoder>(const std::string& url)>;
/// Of the current world, which can't play films unless it has one.
void SetVideoOpener(VideoOpener opener);

/// Plays a film in its rectangle. Where nothing can decode it, it says so by OnError and shows a plain dark surface.
class VideoPlayer : public RawImage {
public:
    enum class State : uint8_t { Empty, Preparing, Prepared, Playing, Paused, Finished, Failed };

    Event<VideoPlayer&> OnPrepared, OnStarted;
    /// At the end, and at the end of each round of one that loops.
    Event<VideoPlayer&> OnFinished;
    Event<VideoPlayer&, const std::string&> OnError;

    const std::string& Url() const { return url; }
    /// Stops what is playing.
    void SetUrl(std::string value);
    /// Opens it without playing; the answer comes by an event, in the next frame.
    void Prepare();
    void Play();
    void Pause();
    /// Back to the beginning.
    void Stop();
    State GetState() const { return state; }
    bool IsPlaying() const { return state == State::Playing; }
    double Time() const { return time; }
    void SetTime(double value) { time = std::max(value, 0.0); }
    /// 0 until it is prepared.
    double Duration() const { return decoder ? decoder->Duration() : 0; }

    bool loops = false, playOnEnable = true, muted = false;

    void OnDraw(Brush& brush) override;
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Open();

    std::string url;
    State state = State::Empty;
    std::unique_ptr<IVideoDecoder> decoder;
    double time = 0;
    bool playWhenPrepared = false;
};

}  // namespace Engine
