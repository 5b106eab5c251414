/*
 * Plays a film by asking a decoder for the image at the current time and showing it as the texture
 * of a RawImage. Play and Prepare only request a film; OnFrame opens it, moves the time on and
 * reports the end. Errors from the opener or from fetching images end in Fail, which drops the
 * decoder.
 */
#include "engine/ui/VideoPlayer.h"

#include "engine/base/TypeName.h"
#include "engine/ui/Brush.h"
#include "engine/world/World.h"

namespace Engine {
namespace {
const RegisterComponents<VideoPlayer> registered;
const WorldLocal<VideoOpener> opener;
}  // namespace

void SetVideoOpener(VideoOpener value) {
    *opener = std::move(value);
}

void VideoPlayer::SetUrl(std::string value) {
    if (url == value) return;
    url = std::move(value);
    decoder.reset();
    state = State::Empty;
    time = 0;
    SetTexture(nullptr);
}

void VideoPlayer::Prepare() {
    if (state == State::Empty || state == State::Failed) state = State::Preparing;
}

void VideoPlayer::Open() {
    std::string problem;
    try {
        if (*opener) decoder = (*opener)(url);
        if (!decoder) problem = "no decoder for films";
    } catch (...) {
        problem = CurrentExceptionText();
    }
    if (!decoder) return Fail(problem);
    state = State::Prepared;
    // The state is already set, so a handler can call Play, or call Pause to cancel a Play that
    // was waiting.
    OnPrepared(*this);
    if (std::exchange(playWhenPrepared, false)) Play();
}

void VideoPlayer::Fail(const std::string& problem) {
    decoder.reset();
    state = State::Failed;
    time = 0;
    SetTexture(nullptr);
    Log(LogLevel::Warning, "can't play " + url + ": " + problem);
    OnError(*this, problem);
}

bool VideoPlayer::ShowImage() {
    std::string problem;
    try {
        // Without a new image the previous one stays visible, and that still counts as success.
        if (auto image = decoder->FrameAt(time)) SetTexture(std::move(image));
        return GetTexture() != nullptr;
    } catch (...) {
        problem = CurrentExceptionText();
    }
    Fail(problem);
    return false;
}

void VideoPlayer::Play() {
    if (state == State::Playing) return;
    if (!decoder) {
        // Open calls Play again once there is a decoder.
        playWhenPrepared = true;
        return Prepare();
    }
    if (state == State::Finished) time = 0;
    state = State::Playing;
    OnStarted(*this);
}

void VideoPlayer::Pause() {
    playWhenPrepared = false;
    if (state == State::Playing) state = State::Paused;
}

void VideoPlayer::Stop() {
    playWhenPrepared = false;
    time = 0;
    // Keeps the decoder, so the next Play starts without opening the film again.
    if (decoder) state = State::Prepared;
}

void VideoPlayer::OnDraw(Brush& brush) {
    if (GetTexture()) return RawImage::OnDraw(brush);
    brush.Fill(brush.Area(), Color::Rgb(0x10141C), Color::Rgb(0x1E2530));
}

void VideoPlayer::Describe(Fields& fields) {
    RawImage::Describe(fields);
    fields("url", url)("loops", loops)("playOnEnable", playOnEnable)("muted", muted);
}

void VideoPlayer::OnEnable() {
    RawImage::OnEnable();
    if (playOnEnable && !url.empty()) Play();
}

void VideoPlayer::OnDisable() {
    Stop();
    RawImage::OnDisable();
}

void VideoPlayer::OnFrame() {
    if (state == State::Preparing) Open();
    if (state != State::Playing) return;
    // Time stands still until the first image is there, so a slow start skips nothing.
    if (!GetTexture() && !ShowImage()) return;
    time += double(GetWorld().Time().Delta());
    double end = decoder->Duration();
    bool over = time >= end;
    // In a loop the excess carries over: 10.02 s of a 10 s film continues at 0.02 s. A length of 0
    // must not reach fmod, which would return NaN.
    if (over) time = loops && end > 0 ? std::fmod(time, end) : end;
    if (!ShowImage() || !over) return;
    // Set before OnFinished, so a handler can call Play to start again from 0.
    if (!loops) state = State::Finished;
    OnFinished(*this);
}

}  // namespace Engine
