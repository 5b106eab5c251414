#include "platform/services/popups/PictureDownload.h"

#include "engine/base/Files.h"
#include "engine/net/WebRequest.h"
#include "platform/core/networking/PlatformNetworking.h"

namespace Harrowen::Platform::Popups {
namespace {

constexpr double SecondsForAPicture = 100;
constexpr size_t LargestPicture = 32 << 20;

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
    if (!response.Ok()) throw std::runtime_error(response.error);
    if (!ended.Cancelled()) Engine::ReplaceFile(file, bytes);
}

}  // namespace Harrowen::Platform::Popups
