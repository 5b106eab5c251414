#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Image.h"

namespace Engine {

/// Turns a film's address into pictures. A world has none unless someone sets one.
class IVideoDecoder {
public:
    virtual ~IVideoDecoder() = default;
    virtual double Duration() const = 0;
    /// The frame for a time; null while there is none yet.
    virtual std::shared_ptr<Texture> FrameAt(double seconds) = 0;
};
/// Throws when it can't open the address.
using VideoOpener = std::function<std::unique_ptr<IVideoDecoder>(const std::string& url)>;
void SetVideoOpener(VideoOpener opener);

/// Plays a film in its rectangle, or into the raw images that show its texture. Where nothing can decode it, it says so
/// by OnError and shows its colour.
class VideoPlayer : public RawImage {
public:
    enum class State : uint8_t { Empty, Preparing, Prepared, Playing, Paused, Finished, Failed };

    Event<VideoPlayer&> OnPrepared, OnStarted;
    /// At the end, and at the end of each round of one that loops.
    Event<VideoPlayer&> OnFinished;
    Event<VideoPlayer&, const std::string&> OnError;

    const std::string& Url() const { return url; }
    void SetUrl(std::string value);
    /// Opens it without playing.
    void Prepare();
    void Play();
    void Pause();
    void Stop();
    State GetState() const { return state; }
    bool IsPlaying() const { return state == State::Playing; }
    double Time() const { return time; }
    void SetTime(double value) { time = value; }
    double Duration() const { return decoder ? decoder->Duration() : 0; }

    bool loops = false, playOnEnable = true, muted = false;

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnFrame() override;

private:
    std::string url;
    State state = State::Empty;
    std::unique_ptr<IVideoDecoder> decoder;
    double time = 0;
    bool playWhenPrepared = false;
};

}  // namespace Engine
