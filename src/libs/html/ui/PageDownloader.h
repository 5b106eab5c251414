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

/// The answer to a request that may neither last long nor hold much. A longer body makes it a failure.
Engine::Task<Engine::WebResponse> Fetch(std::string address, size_t longest, Engine::CancelToken cancel);

/// Loads pictures and texts of a page, a few at a time. Pictures that were loaded before come from the cache.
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
    /// Who waits for the picture of an address.
    std::map<std::string, std::vector<ImageCallback>> waiting;
    std::vector<std::string> queue;
    int running = 0;
    /// What the page may still hold. The files stay in memory too, for players who save a picture.
    double pixelsLeft = 64e6, bytesLeft = 64e6;
};

}  // namespace Html
