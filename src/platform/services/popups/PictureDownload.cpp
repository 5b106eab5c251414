#include "platform/services/popups/PictureDownload.h"

#include "engine/base/Files.h"
#include "engine/net/WebRequest.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform::Popups {
namespace {

constexpr double SecondsForAPicture = 100;
constexpr size_t LargestPicture = 32 << 20;

/// As the analytics know it; by its number when it has none of these names.
std::string NameOfStatus(int status) {
    constexpr std::pair<int, const char*> names[] = {{400, "BadRequest"},
                                                     {401, "Unauthorized"},
                                                     {403, "Forbidden"},
                                                     {404, "NotFound"},
                                                     {405, "MethodNotAllowed"},
                                                     {406, "NotAcceptable"},
                                                     {407, "ProxyAuthenticationRequired"},
                                                     {408, "RequestTimeout"},
                                                     {410, "Gone"},
                                                     {414, "RequestUriTooLong"},
                                                     {429, "TooManyRequests"},
                                                     {451, "UnavailableForLegalReasons"},
                                                     {500, "InternalServerError"},
                                                     {501, "NotImplemented"},
                                                     {502, "BadGateway"},
                                                     {503, "ServiceUnavailable"},
                                                     {504, "GatewayTimeout"}};
    for (const auto& [known, name] : names) {
        if (known == status) return name;
    }
    return std::to_string(status);
}

}  // namespace

Engine::Task<> DownloadPicture(std::string url, std::filesystem::path file, Engine::CancelToken ended) {
    if (HostOfUrl(url).empty()) throw std::runtime_error("no web address");
    std::string bytes;
    Engine::CancelSource tooLarge;
    Engine::WebRequest request;
    request.url = url;
    request.timeout = Engine::TimeSpan::FromSeconds(SecondsForAPicture);
    request.cancel = tooLarge.Token();
    request.received = [&bytes, &tooLarge](std::string_view piece) {
        bytes += piece;
        if (bytes.size() > LargestPicture) tooLarge.Cancel();
    };
    const auto sent = request.Send();
    const Engine::WebResponse response = co_await sent;
    if (response.result == Engine::WebResult::ProtocolError) throw std::runtime_error(NameOfStatus(response.status));
    if (!response.Ok()) throw std::runtime_error(response.error);
    if (!ended.Cancelled()) Engine::ReplaceFile(file, bytes);
}

}  // namespace Harrowen::Platform::Popups
