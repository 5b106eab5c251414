#pragma once

#include "engine/base/Event.h"
#include "engine/ui/Image.h"

namespace Engine {

/// Decodes a video into textures.
class IVideoDecoder {
public:
    virtual ~IVideoDecoder() = default;
    /// Returns the length in seconds. Infinity as long as it isn't known.
    virtual double Duration() const = 0;
    /// Returns the image for a time, which may be the same texture as before. Null if no image is ready yet. Throws if
    /// the video can't be loaded or decoded.
    virtual std::shared_ptr<Texture> FrameAt(double seconds) = 0;
};
/// Opens a video for decoding. Throws if that fails.
using VideoOpener = std::function<std::unique_ptr<IVideoDecoder>(const std::string& url)>;
/// Sets how the current world opens videos. Until this is called, every video fails to open.
void SetVideoOpener(VideoOpener opener);

/// Plays a video in its rectangle. If the video can't be decoded, calls OnError and shows a dark background.
class VideoPlayer : public RawImage {
public:
    enum class State : uint8_t { Empty, Preparing, Prepared, Playing, Paused, Finished, Failed };

    Event<VideoPlayer&> OnPrepared, OnStarted;
    /// Called at the end of the video, and at the end of each loop.
    Event<VideoPlayer&> OnFinished;
    Event<VideoPlayer&, const std::string&> OnError;

    const std::string& Url() const { return url; }
    /// Stops the current video. Call Play or Prepare to load the new one.
    void SetUrl(std::string value);
    /// Opens the video without playing it. OnPrepared or OnError is called in one of the next frames.
    void Prepare();
    void Play();
    void Pause();
    /// Stops and returns to the beginning.
    void Stop();
    State GetState() const { return state; }
    bool IsPlaying() const { return state == State::Playing; }
    /// Seconds since the beginning of the video. Stays 0 until there is a first image.
    double Time() const { return time; }
    /// Length in seconds. 0 until the video is prepared, then infinity until the length is known.
    double Duration() const { return decoder ? decoder->Duration() : 0; }

    bool loops = false, playOnEnable = true, muted = false;

    void OnDraw(Brush& brush) override;
    void Describe(Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Open();
    void Fail(const std::string& problem);
    /// Shows the image for the current time. Returns false if there is none yet or the video has failed.
    bool ShowImage();

    std::string url;
    State state = State::Empty;
    std::unique_ptr<IVideoDecoder> decoder;
    double time = 0;
    bool playWhenPrepared = false;
};

}  // namespace Engine
