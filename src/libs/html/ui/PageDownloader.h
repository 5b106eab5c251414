#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/net/WebRequest.h"
#include "engine/world/Task.h"
#include "libs/html/adapters/RAdapter.h"
#include "libs/html/ui/PageCache.h"
#include "libs/html/ui/PageImage.h"

namespace Html {

/// Downloads a file. Fails if that takes too long or if the file is longer than `longest` bytes.
Engine::Task<Engine::WebResponse> Fetch(std::string address, size_t longest, Engine::CancelToken cancel);

/// Downloads images and texts for a page, a few at a time. Images are cached between runs.
class PageDownloader final : public IPageDownloader {
public:
    ~PageDownloader() override { cancel.Cancel(); }

    void DownloadImage(const std::string& address, ImageCallback callback) override;
    void DownloadText(const std::string& address, TextCallback callback) override;

private:
    struct Loaded {
        std::shared_ptr<PageImage> image;
        std::string error;
    };

    bool IsFull() const { return pixelsLeft < 0 || bytesLeft < 0; }
    void LoadNext();
    Engine::Task<> LoadImage(std::string address, Engine::CancelToken token);
    static Engine::Task<Loaded> Load(std::string address, PageCache cache, Engine::CancelToken token);
    static Engine::Task<> LoadText(std::string address, TextCallback callback, Engine::CancelToken token);

    PageCache cache;
    Engine::CancelSource cancel;
    /// Callbacks by the address of the image that they wait for.
    std::map<std::string, std::vector<ImageCallback>> waiting;
    std::vector<std::string> queue;
    int running = 0;
    /// Number of pixels and file bytes that the page's images may still use. The original files stay in memory, in case
    /// the player saves one.
    double pixelsLeft = 64e6, bytesLeft = 64e6;
};

}  // namespace Html
