/*
 * Downloads a video into memory, decodes it on its own thread and hands out the picture for a
 * requested time. Load collects the bytes and then starts the thread, which runs Decode. FrameAt
 * stores the wanted time and wakes the thread, and WaitFor lets it continue once that time reaches
 * the decoded picture's. Finished pictures pass through `next` under the lock, where a newer one
 * replaces one that wasn't fetched. The texture is touched by FrameAt alone.
 */
#include "engine/video/Film.h"

#include <cmath>
#include <condition_variable>
#include <limits>
#include <mutex>
#include <thread>

#include "engine/net/WebAddress.h"
#include "engine/net/WebRequest.h"
#include "engine/render/PictureFile.h"
#include "engine/video/FilmReader.h"

namespace Engine {
namespace {

constexpr double SecondsForAFilm = 300;
constexpr size_t LargestFilm = 128 << 20;

class Film final : public IVideoDecoder {
public:
    explicit Film(const std::string& url) { Load(url); }
    // Load may still be waiting for the download. The cancelled token tells it to give up.
    ~Film() override { end.Cancel(); }

    double Duration() const override { return duration; }
    std::shared_ptr<Texture> FrameAt(double seconds) override;

private:
    Task<> Load(std::string url);
    void Decode(const std::stop_token& stop, std::string file);
    /// Waits until it is time to show the picture. Returns false if the video starts again before that.
    bool WaitFor(const std::stop_token& stop, double time);

    std::atomic<double> duration{std::numeric_limits<double>::infinity()};
    std::shared_ptr<Texture> texture;
    CancelSource end;

    std::mutex lock;
    std::condition_variable_any changed;
    double wanted = 0;
    /// Set when the requested time goes backwards, so that the video starts again.
    bool beginsAnew = false;
    /// The decoded picture that FrameAt hasn't shown yet.
    std::optional<Picture> next;
    /// Why the video can't be played. FrameAt throws it.
    std::string problem;
    /// Last member, so that the thread ends before the others are destroyed.
    std::jthread decoding;
};

Task<> Film::Load(std::string url) {
    const CancelToken ended = end.Token();
    std::string file;
    CancelSource tooLarge;
    // The request has a single token, so the end of the film is passed on to the source that also
    // stops a download that is too large.
    ended.OnCancel([tooLarge]() mutable { tooLarge.Cancel(); });
    WebRequest request;
    request.url = url;
    request.timeout = TimeSpan::FromSeconds(SecondsForAFilm);
    request.cancel = tooLarge.Token();
    request.received = [&file, &tooLarge](std::string_view piece) {
        file += piece;
        if (file.size() > LargestFilm) tooLarge.Cancel();
    };
    const auto sent = request.Send();
    std::string failure;
    try {
        failure = (co_await sent).error;
    } catch (const TaskCancelled&) {
        failure = "it is too large";
    }
    // Must come before any access to members, because the film may be gone by now.
    if (ended.Cancelled()) co_return;
    if (!failure.empty()) {
        problem = "can't download it: " + failure;
        co_return;
    }
    decoding = std::jthread([this, file = std::move(file)](const std::stop_token& stop) mutable {
        try {
            Decode(stop, std::move(file));
        } catch (const std::exception& error) {
            std::lock_guard guard(lock);
            problem = error.what();
        }
    });
}

void Film::Decode(const std::stop_token& stop, std::string file) {
    FilmReader reader(std::move(file));
    duration = reader.Duration();
    double last = 0, step = 0;
    for (bool isFirst = true; !stop.stop_requested(); isFirst = false) {
        const bool isThere = reader.Next();
        if (isFirst && !isThere) throw std::runtime_error("the video has no readable pictures");
        // After the last picture the time is infinite, so the thread waits until the video starts
        // again or the film ends.
        double time = isThere ? reader.Time() : std::numeric_limits<double>::infinity();
        if (isFirst) time = 0;  // the player's clock only starts with the first picture
        if (isThere) {
            step = time - std::exchange(last, time);
        } else if (std::isinf(duration)) {
            // Pictures at 0, 0.04 and 0.08 give 0.08 + 0.04 = 0.12 seconds.
            duration = last + step;  // shows the last picture as long as the one before it
        }
        if (WaitFor(stop, time)) {
            // Converted without holding the lock, so that FrameAt doesn't have to wait for it.
            Picture picture = reader.Draw();
            std::lock_guard guard(lock);
            next = std::move(picture);
        } else {
            reader.Rewind();
        }
    }
}

bool Film::WaitFor(const std::stop_token& stop, double time) {
    std::unique_lock guard(lock);
    changed.wait(guard, stop, [&] { return beginsAnew || wanted >= time; });
    // A restart wins even if the picture is due, and its request is cleared here. A stop also
    // gives false, after which Decode's loop ends.
    return !std::exchange(beginsAnew, false) && !stop.stop_requested();
}

std::shared_ptr<Texture> Film::FrameAt(double seconds) {
    std::lock_guard guard(lock);
    // Stays set until the thread notices it, even if later requests go forwards again.
    beginsAnew |= seconds < wanted;
    wanted = seconds;
    changed.notify_one();
    if (!problem.empty()) throw std::runtime_error(problem);
    if (!next) return texture;
    if (!texture || texture->Width() != next->width || texture->Height() != next->height) {
        texture = MakeTexture(*next);
    } else {
        // Changes the texture in place, so whoever holds it gets the new picture too.
        texture->Update(0, 0, next->width, next->height, next->Bytes());
    }
    next.reset();
    return texture;
}

}  // namespace

std::unique_ptr<IVideoDecoder> OpenFilm(const std::string& url) {
    if (!IsWebAddress(url)) {
        throw std::invalid_argument("a video needs an http or https address");
    }
    return std::make_unique<Film>(url);
}

}  // namespace Engine
