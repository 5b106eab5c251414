/*
 * Downloads the picture of a popup into memory and proves that it can be decoded before anyone
 * gets it. DownloadPicture() collects the pieces as they arrive, stops when they exceed a limit,
 * and runs DecodePopupPicture() on a worker as a test. It returns the file's original bytes, not
 * the decoded frames. Failures surface as std::runtime_error, whose text is the name of the HTTP
 * status, the error of the request or a short reason.
 */
#include "platform/services/popups/PictureDownload.h"

#include "engine/net/WebAddress.h"
#include "engine/net/WebRequest.h"
#include "engine/render/PictureFile.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform::Popups {
namespace {

constexpr double SecondsForAPicture = 100;
// 32 << 20 is 33,554,432 bytes, or 32 MB. The error message in DownloadPicture() repeats the
// number, so change both together.
constexpr size_t LargestPicture = 32 << 20;

/// Returns the name of the HTTP status for analytics, or its number if it has no name.
std::string NameOfStatus(int status) {
    // Statuses that aren't listed come back as digits: 404 gives "NotFound", but 418 gives "418".
    constexpr std::pair<int, const char*> names[] = {{400, "BadRequest"},
                                                     {401, "Unauthorized"},
                                                     {402, "PaymentRequired"},
                                                     {403, "Forbidden"},
                                                     {404, "NotFound"},
                                                     {405, "MethodNotAllowed"},
                                                     {406, "NotAcceptable"},
                                                     {407, "ProxyAuthenticationRequired"},
                                                     {408, "RequestTimeout"},
                                                     {409, "Conflict"},
                                                     {410, "Gone"},
                                                     {411, "LengthRequired"},
                                                     {412, "PreconditionFailed"},
                                                     {413, "RequestEntityTooLarge"},
                                                     {414, "RequestUriTooLong"},
                                                     {415, "UnsupportedMediaType"},
                                                     {416, "RequestedRangeNotSatisfiable"},
                                                     {417, "ExpectationFailed"},
                                                     {421, "MisdirectedRequest"},
                                                     {422, "UnprocessableEntity"},
                                                     {423, "Locked"},
                                                     {424, "FailedDependency"},
                                                     {426, "UpgradeRequired"},
                                                     {428, "PreconditionRequired"},
                                                     {429, "TooManyRequests"},
                                                     {431, "RequestHeaderFieldsTooLarge"},
                                                     {451, "UnavailableForLegalReasons"},
                                                     {500, "InternalServerError"},
                                                     {501, "NotImplemented"},
                                                     {502, "BadGateway"},
                                                     {503, "ServiceUnavailable"},
                                                     {504, "GatewayTimeout"},
                                                     {505, "HttpVersionNotSupported"},
                                                     {506, "VariantAlsoNegotiates"},
                                                     {507, "InsufficientStorage"},
                                                     {508, "LoopDetected"},
                                                     {510, "NotExtended"},
                                                     {511, "NetworkAuthenticationRequired"}};
    for (const auto& [known, name] : names) {
        if (known == status) return name;
    }
    return std::to_string(status);
}

}  // namespace

std::shared_ptr<const Engine::MovingPicture> DecodePopupPicture(const std::string& file) {
    const auto bytes = std::as_bytes(std::span(file));
    // Both versions of the format, GIF87a and GIF89a, begin with these four characters. The type
    // is taken from the content, because neither a file name nor a content type is known here.
    if (file.starts_with("GIF8")) {
        return std::make_shared<Engine::MovingPicture>(Engine::MovingPicture::DecodeGif(bytes));
    }
    auto picture = Engine::DecodePicture(bytes);
    // DecodePicture() gives an empty result for data that it can't decode. It is turned into an
    // exception, so a returned pointer is never null on this path.
    if (!picture) throw std::runtime_error("not a PNG, JPEG or GIF that can be shown");
    auto still = std::make_shared<Engine::MovingPicture>();
    // A still picture becomes a moving one with a single frame, so callers handle only one type.
    still->frames.push_back({std::move(*picture)});
    return still;
}

// The address is taken by value, so the coroutine has its own copy while it waits and doesn't
// depend on the caller's string.
Engine::Task<std::shared_ptr<const std::string>> DownloadPicture(std::string url) {
    if (Engine::HostOfUrl(url).empty()) throw std::runtime_error("not a web address");
    // `bytes` and `tooLarge` are used by reference in the callback below. They live in the
    // coroutine, which waits for the request, so they must stay declared outside the callback and
    // before the request.
    std::string bytes;
    Engine::CancelSource tooLarge;
    Engine::WebRequest request;
    request.url = url;
    request.timeout = Engine::TimeSpan::FromSeconds(SecondsForAPicture);
    request.cancel = tooLarge.Token();
    request.received = [&bytes, &tooLarge](std::string_view piece) {
        bytes += piece;
        // The size is checked with each piece, so an oversized file is stopped early instead of
        // being held in memory as a whole. Exactly 33,554,432 bytes still pass; one more cancels
        // the request. The announced length isn't consulted.
        if (bytes.size() > LargestPicture) tooLarge.Cancel();
    };
    const auto sent = request.Send();
    Engine::WebResponse response;
    try {
        response = co_await sent;
    } catch (const Engine::TaskCancelled&) {
        // The request's token comes from `tooLarge`, which is cancelled only by the size check
        // above. That is why a cancellation is reported as a picture that is too large.
        throw std::runtime_error("the picture is larger than 32 MB");
    }
    // Must come before the general check, which would report the request's error text instead of
    // the status name.
    if (response.result == Engine::WebResult::ProtocolError) throw std::runtime_error(NameOfStatus(response.status));
    if (!response.Ok()) throw std::runtime_error(response.error);
    // Make sure that the picture can be shown. Many pages consist of one large picture: without it, they would cover
    // the game and offer no visible way out.
    const auto whole = std::make_shared<const std::string>(std::move(bytes));
    // Decoding a large picture takes time, so it happens off the main thread. The decoded picture
    // is dropped, because only the exception matters here: co_await passes it on, and the caller
    // gets no file.
    co_await Engine::RunOnWorker([whole] { DecodePopupPicture(*whole); });
    co_return whole;
}

}  // namespace Harrowen::Platform::Popups
