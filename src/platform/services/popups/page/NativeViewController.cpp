/*
 * Turns a popup's page file into UI entities and keeps them until another page replaces them or
 * the controller closes. Load starts Open, which awaits Prepare and then renders. Prepare reads
 * the HTML, downloads missing pictures and decodes them, with the reading and decoding on workers.
 * These steps work on a shared Page and not on the controller, which may be gone before they end.
 * The cancel token connects both sides: Close cancels it, and Open checks it before touching a
 * member again.
 */
#include "platform/services/popups/page/NativeViewController.h"

#include "engine/base/Files.h"
#include "engine/base/KeptFiles.h"
#include "engine/base/Text.h"
#include "engine/net/WebAddress.h"
#include "engine/ui/VideoPlayer.h"
#include "platform/services/popups/PictureDownload.h"
#include "platform/services/popups/PopupCache.h"
#include "platform/services/popups/ShowPopupErrors.h"
#include "platform/services/popups/page/BackButton.h"
#include "platform/services/popups/page/PageReader.h"

namespace Harrowen::Platform::Popups {
namespace {

using Engine::Vector2;

const std::string NoSuchPicture = "Unable to load local resource: ";

/// Returns the page's size in units of the interface, so that letters are as large as on the game's own screens.
Vector2 PageSize(Vector2 screen) {
    // A portrait or square screen gets 1080 x 1920 as its smallest size. The divisor is the
    // smaller of the two ratios, so neither side falls below its minimum, but one may exceed it:
    // 960 x 720 has ratios of 0.5 and 0.667, and dividing by 0.5 gives 1920 x 1440.
    Vector2 smallest{1920, 1080};
    if (screen.x <= screen.y) std::swap(smallest.x, smallest.y);
    const Vector2 size = screen / std::min(screen.x / smallest.x, screen.y / smallest.y);
    return {std::trunc(size.x), std::trunc(size.y)};
}

// Lists an object's pictures before those of its children. GifConfig derives from ImageConfig, so
// the cast finds GIFs too. The pointers stay valid as long as the objects own their components.
void CollectImages(const std::list<ObjectConfig>& objects, std::vector<ImageConfig*>& images) {
    for (const ObjectConfig& object : objects) {
        for (const auto& component : object.Components) {
            if (auto* image = dynamic_cast<ImageConfig*>(component.get())) images.push_back(image);
        }
        CollectImages(object.Objects, images);
    }
}

}  // namespace

// The steps of Prepare run one after another, and the downloads get copies of what they need, so
// no lock guards these fields.
struct NativeViewController::Page {
    std::filesystem::path file;
    std::string popupId;
    Vector2 size;
    /// Font file names by font family, as the game has configured them.
    std::map<std::string, std::string> fonts;
    PageReader reader;
    /// Picture files, by the address or name that the page uses for them.
    std::map<std::string, std::filesystem::path> pictures;

    // The order counts: CheckFonts needs the families that ParseHtml has collected, and Images
    // needs the finished tree. A location that occurs twice gets a single entry in `pictures`, so
    // it is downloaded once.
    void Read() {
        const auto text = Engine::ReadFile(file);
        if (!text) throw std::runtime_error("the page's file is missing");
        reader.ParseHtml(*text);
        CheckFonts();
        if (reader.Config.Objects.empty()) throw std::runtime_error("the page is empty");
        for (const ImageConfig* image : Images()) pictures[image->Location] = FileOf(image->Location);
    }
    // With a "default" font, every family has a file to fall back on. Without it, the first
    // unknown family ends the load before any picture is fetched.
    void CheckFonts() const {
        if (fonts.contains("default")) return;
        for (const std::string& family : reader.RequiredFonts) {
            if (!fonts.contains(family)) {
                throw std::runtime_error(std::string(ShowPopupErrors::MissingFont) + "-" + family);
            }
        }
    }
    std::vector<ImageConfig*> Images() const {
        std::vector<ImageConfig*> images;
        CollectImages(reader.Config.Objects, images);
        return images;
    }
    /// Returns the file of a picture. It is always in the popup's folder, whatever location the page gives.
    std::filesystem::path FileOf(const std::string& location) const {
        // A local name is used as it stands. The path of a web address becomes one flat file name:
        // "/a/b.png" loses its first slash and turns into "a-b.png", so it names no subfolder.
        RemoteImageData picture{{}, {}, location};
        if (!Engine::HostOfUrl(location).empty()) {
            picture.ImageName = Engine::WebAddress(location).path.erase(0, 1);
            for (const char* slash : {"/", "\\"}) picture.ImageName = Engine::Replace(picture.ImageName, slash, "-");
        }
        try {
            // The page's file lies in a folder below the cache's own, hence the two steps up.
            return PopupCache(file.parent_path().parent_path()).PictureFile(popupId, picture);
        } catch (const std::runtime_error&) {
            throw std::runtime_error(NoSuchPicture + location);
        }
    }
    void LoadPictures() const {
        std::map<std::string, std::shared_ptr<const Engine::MovingPicture>> loaded;
        for (ImageConfig* image : Images()) {
            // Images with the same location share one decoded picture. `at` finds each location,
            // because Read has filled `pictures` from the same images.
            auto [place, isNew] = loaded.try_emplace(image->Location);
            if (isNew) {
                const auto bytes = Engine::ReadFile(pictures.at(image->Location));
                if (!bytes) throw std::runtime_error(NoSuchPicture + image->Location);
                place->second = Read(image->Location, *bytes);
            }
            image->Data = place->second;
        }
    }
    /// Decodes a picture. If that fails, deletes the file, so that it is downloaded again next time.
    std::shared_ptr<const Engine::MovingPicture> Read(const std::string& location, const std::string& bytes) const {
        try {
            return DecodePopupPicture(bytes);
        } catch (const std::exception& error) {
            // The error code keeps a failed removal from throwing, which would hide why the
            // picture couldn't be decoded.
            std::error_code ignored;
            std::filesystem::remove(pictures.at(location), ignored);
            throw std::runtime_error("Unable to show " + location + ": " + error.what());
        }
    }
};

// The parameter `logger` has already been moved from when `renderer` is created, so the member is
// passed. This requires the class to declare `logger` and `fonts` before `renderer`.
NativeViewController::NativeViewController(PlatformLogger logger, const PopupOffersOptions& options)
    : logger(std::move(logger)),
      fonts(options.PopupFonts),
      renderer(this->logger, fonts, options.PopupCustomObjectRenderers) {}

void NativeViewController::Load(const std::filesystem::path& file, const IPopupData& popup) {
    // These failures leave isLoading as it is, so a second call doesn't disturb the load in
    // progress.
    if (isLoading) return OnPageFailedToLoad("webview is loading");
    if (file.empty()) return OnPageFailedToLoad("empty-url");
    isLoading = true;
    const Vector2 size = PageSize(Engine::Screen::Current().Size());
    Open(std::make_shared<Page>(Page{file, popup.Id, size, fonts, {logger, size, popup.CloseBlockTimeInSeconds}, {}}));
}

Engine::Task<> NativeViewController::Open(std::shared_ptr<Page> page) {
    // Close leaves its source cancelled, so each load needs a new one. The token is a local copy,
    // because `load` may no longer exist after the await.
    load = {};
    const Engine::CancelToken ended = load.Token();
    const auto prepared = Prepare(page, ended);
    std::string problem;
    try {
        co_await prepared;
        if (!ended.Cancelled()) Render(*page);
    } catch (const std::exception& error) {
        problem = error.what();
    }
    // Checked again, because a cancelled load can also get here through the catch block. Close has
    // then reset isLoading already, and nobody is told the outcome.
    if (ended.Cancelled()) co_return;
    isLoading = false;
    if (problem.empty()) {
        OnPageLoaded();
    } else {
        logger.LogError("the page of popup " + page->popupId + " can't be shown: " + problem);
        OnPageFailedToLoad(problem);
    }
}

// Read must come first, because it fills `pictures`. LoadPictures expects the downloaded files on
// the disk.
Engine::Task<> NativeViewController::Prepare(std::shared_ptr<Page> page, Engine::CancelToken ended) {
    co_await Engine::RunOnWorker([page] { page->Read(); });
    co_await DownloadPictures(page, ended);
    co_await Engine::RunOnWorker([page] { page->LoadPictures(); });
}

Engine::Task<> NativeViewController::DownloadPictures(std::shared_ptr<Page> page, Engine::CancelToken ended) {
    std::vector<Engine::Task<>> downloads;
    for (const auto& [address, file] : page->pictures) {
        // Local names can't be downloaded, and files kept from an earlier load are used again.
        if (Engine::HostOfUrl(address).empty() || std::filesystem::exists(file)) continue;
        downloads.push_back(KeepPicture(address, file, ended));
    }
    co_await Engine::WhenAll(std::move(downloads));
}

Engine::Task<> NativeViewController::KeepPicture(std::string url, std::filesystem::path file,
                                                 Engine::CancelToken ended) {
    if (!Engine::HasRoomToKeep(file.parent_path())) throw std::runtime_error("the disk is nearly full");
    const auto picture = co_await DownloadPicture(std::move(url));
    // After a cancel, nothing is written. LoadPictures then throws for the missing file, and Open
    // drops that error.
    if (!ended.Cancelled()) Engine::ReplaceFile(file, *picture);
}

// The old page must be discarded before the exchange below, because Discard restores the rotations
// that were allowed before it. Otherwise `turns` would remember None, and the screen would stay
// locked after the new page closes.
void NativeViewController::Render(const Page& page) {
    if (root) {
        Discard();
        OnWebViewDisposed();
    }
    root = &renderer.RenderPopup(page.reader.Config, page.size,
                                 [this](const std::string& link) { OnMessageReceived(WebViewMessage::Of(link)); });
    root->Add<BackButton>().Initialize([this] { OnExternalCloseCalled(); });
    turns = std::exchange(Engine::Screen::Current().turns, Engine::Screen::Turns::None());
    WatchVideos();
}

/// Reports an error if none of the page's videos can be played and it shows nothing else. The player would see a dark
/// screen without a way out.
void NativeViewController::WatchVideos() {
    videos.End();
    if (root->GetInChildren<Engine::MovingImage>(true) || root->GetInChildren<Engine::Text>(true)) return;
    for (Engine::VideoPlayer* video : root->GetAllInChildren<Engine::VideoPlayer>(true)) {
        videos += video->OnError.Subscribe([this](const auto&, const std::string& problem) {
            // With two videos, the first failure finds the other one not Failed and returns; the
            // second failure is reported. This needs a player's state to be Failed by the time its
            // OnError is raised.
            const bool isAnyLeft = std::ranges::any_of(
                root->GetAllInChildren<Engine::VideoPlayer>(true),
                [](const auto* other) { return other->GetState() != Engine::VideoPlayer::State::Failed; });
            if (isAnyLeft) return;
            logger.LogError("the page's video can't be played: " + problem);
            OnPageFailedToLoad(problem);
        });
    }
}

void NativeViewController::Show() {
    if (!root) return;
    root->SetActive(true);
    Engine::InterfaceInput::Of(root->GetWorld()).LetSettle(*root);
}

// Keeps the page, so that Show can bring it back, and also the locked rotations, which Discard
// restores.
void NativeViewController::Hide() {
    if (root) root->SetActive(false);
}

// Resets isLoading itself, because a cancelled Open returns before doing so. Raises no event,
// unlike Dispose, which matters to the destructor.
void NativeViewController::Close() {
    load.Cancel();
    isLoading = false;
    Discard();
}

void NativeViewController::Discard() {
    if (root) root->DestroyNow();
    if (turns) Engine::Screen::Current().turns = *turns;
    // Emptied so that a second call doesn't overwrite rotations that the game has set since.
    turns.reset();
}

void NativeViewController::Dispose() {
    Close();
    OnWebViewDisposed();
}

}  // namespace Harrowen::Platform::Popups
