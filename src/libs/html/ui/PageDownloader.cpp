/*
 * Loads images and texts for a page in coroutines. Image requests go through a queue, and each
 * finished LoadImage starts the next one; texts are fetched at once. Load takes an image from the
 * address itself, the cache or the network, and decodes it on a worker. Destroying the downloader
 * cancels its token, so LoadImage must check the token after each wait or callback before it
 * touches a member.
 */
#include "libs/html/ui/PageDownloader.h"

#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"
#include "libs/html/ui/PageImage.h"

namespace Html {
namespace {

constexpr size_t LongestImage = 8'000'000, LongestText = 500'000;
// Counts images only. Texts don't wait for a free place.
constexpr int AtOnce = 4;

/// Returns the bytes in an address such as "data:image/png;base64,…". Null if it contains no image.
std::optional<std::string> GetImageFromData(std::string_view address) {
    const size_t colon = address.find(':'), comma = address.find(',');
    // Also covers an address without a colon, because npos is greater than any position.
    if (comma == address.npos || colon > comma) return std::nullopt;
    const std::string_view header = address.substr(colon + 1, comma - colon - 1), data = address.substr(comma + 1);
    bool isImage = false, isBase64 = false;
    for (const std::string& part : Engine::Split(std::string(header), ";")) {
        isImage |= Engine::StartsWithIgnoringCase(Engine::Trim(part), "image/");
        isBase64 |= Engine::EqualIgnoringCase(Engine::Trim(part), "base64");
    }
    if (!isImage) return std::nullopt;
    // Percent signs are decoded first, since base64 characters such as "+" and "=" may be written
    // as "%2B" and "%3D".
    return isBase64 ? Engine::FromBase64(Engine::UnescapeUrl(data)) : Engine::UnescapeUrl(data);
}

}  // namespace

Engine::Task<Engine::WebResponse> Fetch(std::string address, size_t longest, Engine::CancelToken cancel) {
    struct Received {
        std::string body;
        bool isTooLong = false;
    };
    const auto received = std::make_shared<Received>();
    // A source of its own lets Fetch stop a download that is too long without cancelling the
    // caller's token. The caller's cancellation is passed on to it.
    Engine::CancelSource stop;
    cancel.OnCancel(received, [stop]() mutable { stop.Cancel(); });
    Engine::WebRequest request;
    request.url = std::move(address);
    request.timeout = Engine::TimeSpan::FromSeconds(20);
    request.cancel = stop.Token();
    request.received = [received, stop, longest](std::string_view piece) mutable {
        // Checks the size before appending, so the body never grows beyond the limit. A file of
        // exactly `longest` bytes is still accepted.
        received->isTooLong |= received->body.size() + piece.size() > longest;
        if (received->isTooLong) return stop.Cancel();
        received->body.append(piece);
    };
    Engine::WebResponse response;
    try {
        response = co_await request.Send();
    } catch (const Engine::TaskCancelled&) {
        // Only a cancellation by the caller is passed on. If Fetch stopped the request itself, the
        // code below reports the length as an error.
        if (cancel.Cancelled()) throw;
    }
    if (received->isTooLong) {
        response = {.result = Engine::WebResult::DataProcessingError, .error = "it is too long"};
    } else if (response.Ok()) {
        response.body = std::move(received->body);
    }
    co_return response;
}

void PageDownloader::DownloadImage(const std::string& address, ImageCallback callback) {
    // Requests for an address that is already queued or loading join its list of callbacks, so it
    // is downloaded once.
    auto [place, isNew] = waiting.try_emplace(address);
    place->second.push_back(std::move(callback));
    if (isNew) queue.push_back(address);
    LoadNext();
}

void PageDownloader::LoadNext() {
    while (running < AtOnce && !queue.empty()) {
        std::string address = std::move(queue.front());
        queue.erase(queue.begin());
        ++running;
        LoadImage(std::move(address), cancel.Token());
    }
}

Engine::Task<> PageDownloader::LoadImage(std::string address, Engine::CancelToken token) {
    Loaded loaded;
    try {
        if (!IsFull()) loaded = co_await Load(address, cache, token);
    } catch (const std::exception& error) {
        loaded.error = error.what();
    }
    // Must come before any use of a member, since the token is a copy that outlives the
    // downloader.
    if (token.Cancelled()) co_return;  // the downloader has been destroyed
    --running;
    if (loaded.image) {
        pixelsLeft -= loaded.image->Width() * loaded.image->Height();
        bytesLeft -= double(loaded.image->File().size());
    }
    // The image that exceeds the budget is dropped too, and the budget stays negative, so later
    // images fail without a download. A first image of 8000 x 8000 pixels leaves exactly 0 pixels
    // and is still shown.
    if (IsFull()) loaded = {nullptr, "the page has too many pictures"};
    // Takes the callbacks out of the map before calling them. A callback can then request the same
    // address anew, and the list survives if a callback destroys the downloader.
    const std::vector<ImageCallback> callbacks = std::move(waiting.extract(address).mapped());
    // Comes before the callbacks, because the downloader may no longer exist after them.
    LoadNext();
    for (const ImageCallback& callback : callbacks) {
        callback(loaded.image, loaded.error);
        if (token.Cancelled()) co_return;
    }
}

// Static, with its own copy of the cache, so it can finish after the downloader is gone.
Engine::Task<PageDownloader::Loaded> PageDownloader::Load(std::string address, PageCache cache,
                                                          Engine::CancelToken token) {
    std::optional<std::string> file;
    const bool inlined = Engine::StartsWithIgnoringCase(address, "data:");
    if (inlined) {
        file = GetImageFromData(address);
        if (!file) co_return Loaded{nullptr, "Failed extract image from inline data"};
    } else {
        file = co_await Engine::RunOnWorker([cache, address] { return cache.Read(address); });
    }
    const bool isKept = file.has_value();  // true if it is cached or part of the page
    if (!file) {
        Engine::WebResponse response = co_await Fetch(address, LongestImage, token);
        if (!response.Ok()) co_return Loaded{nullptr, response.error};
        const std::string type(response.Header("Content-Type").value_or(""));
        if (!Engine::StartsWithIgnoringCase(type, "image")) {
            co_return Loaded{nullptr, "Failed to load image, not image content type: " + type};
        }
        file = std::move(response.body);
    }
    // Shared by the worker, which decodes and stores the file, and the finished image, which keeps
    // it.
    const auto whole = std::make_shared<const std::string>(std::move(*file));
    const auto decoding = Engine::RunOnWorker([cache, address, isKept, whole] {
        auto decoded = PageImage::Decode(*whole);
        // Stores only files that could be decoded, so a broken download isn't read from the cache
        // next time.
        if (decoded && !isKept) cache.Write(address, *whole);
        return decoded;
    });
    const std::optional<Engine::Picture> picture = co_await decoding;
    if (!picture || token.Cancelled()) co_return Loaded{nullptr, "it is no picture"};
    co_return Loaded{std::make_shared<PageImage>(*picture, whole), ""};
}

void PageDownloader::DownloadText(const std::string& address, TextCallback callback) {
    LoadText(address, std::move(callback), cancel.Token());
}

Engine::Task<> PageDownloader::LoadText(std::string address, TextCallback callback, Engine::CancelToken token) {
    Engine::WebResponse response;
    try {
        response = co_await Fetch(std::move(address), LongestText, token);
    } catch (const Engine::TaskCancelled&) {
        co_return;
    }
    // Passes on the status of a success or an HTTP error such as 404. Other failures are reported
    // as 0.
    if (!token.Cancelled()) callback(response.Ok() || response.status >= 400 ? response.status : 0, response.body);
}

}  // namespace Html
