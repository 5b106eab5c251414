/*
 * Stands in for what the popup code talks to: a web view, analytics, the game and the HTTP
 * services. PopupServices runs a real listener on this machine and points the network's hosts to
 * it, so requests travel through the normal networking code. Tests fill its maps and lists, run
 * the world, and then read the recorded calls and events. FakeView answers inside Load() unless a
 * test delays it, so callbacks can arrive while the caller is still loading.
 */
#pragma once

#include <map>
#include <set>

#include "engine/base/Files.h"
#include "engine/net/HttpListener.h"
#include "engine/render/PictureFile.h"
#include "platform/core/Support.h"
#include "platform/services/popups/IWebViewController.h"
#include "platform/services/popups/PopupTool.h"
#include "support/Await.h"

/// Shows pages immediately, or fails if the test wants that.
struct FakeView final : Harrowen::Platform::Popups::IWebViewController {
    // If not empty, each page fails with this text until a test clears it.
    std::string failure;
    std::vector<std::string> loaded;
    std::string page;
    // With answers set to false, a page stays loading until the test calls Answer() itself.
    bool isLoading = false, isVisible = false, answers = true;

    void Load(const std::filesystem::path& file, const Harrowen::Platform::Popups::IPopupData& popup) override {
        loaded.push_back(popup.Id);
        // A file that can't be read gives an empty page, and IsInitialized() then stays false.
        page = Engine::ReadFile(file).value_or("");
        isLoading = true;
        if (answers) Answer();
    }
    void Answer() {
        // Must happen before the callbacks. They may load the next page at once, and clearing the
        // flag afterwards would hide that load.
        isLoading = false;
        if (failure.empty()) return OnPageLoaded();
        page.clear();
        OnPageFailedToLoad(failure);
    }
    void Show() override { isVisible = true; }
    void Hide() override { isVisible = false; }
    bool IsVisible() const override { return isVisible; }
    bool IsInitialized() const override { return !page.empty(); }
    bool IsLoading() const override { return isLoading; }
    void Dispose() override {
        isVisible = isLoading = false;
        page.clear();
        OnWebViewDisposed();
    }
    void Touch(const std::string& link) { OnMessageReceived(Harrowen::Platform::Popups::WebViewMessage::Of(link)); }
};

// Records an event before passing it on, so events that a listener causes come after the one that
// caused them. Repeated events are recorded even if they were sent with once.
struct FakeAnalytics final : Support::HeardAnalytics {
    std::vector<std::pair<std::string, Harrowen::Platform::AnalyticsParameters>> events;
    void SendEvent(const std::string& id, const Harrowen::Platform::AnalyticsParameters& values, bool once) override {
        events.emplace_back(id, values);
        HeardAnalytics::SendEvent(id, values, once);
    }
    /// Returns a parameter of the last event with this name. Null if the event doesn't have it.
    const std::string* Last(const std::string& name, const std::string& key) const {
        // Searches from the end and looks at one event only: if the newest lacks the key, older
        // ones aren't tried. The result points into events, so use it before more are recorded.
        const auto found = std::find_if(events.rbegin(), events.rend(),
                                        [&](auto& event) { return event.first == "popupoffers:popups:" + name; });
        return found == events.rend() ? nullptr : found->second.Find(key);
    }
    /// Returns how many events of this name were sent. If a reason is given, counts only events with that reason.
    int Count(const std::string& name, const std::string& reason = {}) const {
        return int(std::ranges::count_if(events, [&](auto& event) {
            const std::string* why = event.second.Find("reason");
            return event.first == "popupoffers:popups:" + name && (reason.empty() || (why && *why == reason));
        }));
    }
};

struct FakeGame final : Harrowen::Platform::IPopupGameHandler {
    // Tests switch this off to imitate a match. The game accepts each offer regardless.
    bool allowsPopups = true;
    std::vector<std::string> actions;
    void ExecutePopupClickAction(const Harrowen::Platform::PopupAction& action) override {
        actions.push_back(action.Name);
    }
    bool MayGameShowPopups() const override { return allowsPopups; }
    bool ValidatePopup(const Harrowen::Platform::Popups::Popup*,
                       const Harrowen::Platform::Popups::Offer&) const override {
        return true;
    }
};

/// The live-ops services on this machine, and everything else that the popup tool needs.
struct PopupServices {
    // The order of these members matters. The network needs the port of the service, so it comes
    // after it, and the world comes first so that it is destroyed last.
    Engine::World world;
    // The key is compared with the whole "ids" parameter of a request, so a request for several
    // ids at once finds nothing here.
    std::map<std::string, Engine::Json> popups;
    /// Ids of popups that the service adds to each answer.
    std::vector<std::string> extraPopups;
    // Bodies by path. They serve any request that isn't for popups or offers, so tests also put
    // JSON here.
    std::map<std::string, std::string> pictures;
    Engine::Json offers = Engine::Json::array();
    // Anything but 200 is sent for all paths with no body. The call is still recorded.
    int status = 200;
    std::vector<Engine::HttpCall> calls;
    std::function<void(const Engine::HttpCall&)> onCall = [](const Engine::HttpCall&) {};
    // Port 0 lets the system choose a free port, which Url() reads afterwards.
    Engine::HttpListener service{"127.0.0.1", 0, [this](const Engine::HttpCall& call) { return Answer(call); }};
    Harrowen::Platform::PlatformLogger logger{
        Harrowen::Platform::PlatformThreading(), {}, [] { return Harrowen::Platform::LogIdentity(); }};
    Harrowen::Platform::PlatformNetworking network{Hosts(), logger, {.ExponentialBackoffMaxAttempts = 1}};
    std::shared_ptr<FakeAnalytics> analytics = std::make_shared<FakeAnalytics>();

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(service.Port()); }
    Harrowen::Platform::PlatformServiceHosts Hosts() const {
        Harrowen::Platform::PlatformServiceHosts hosts;
        hosts.PopupsHost = hosts.OffersManagerHost = hosts.RemoteActionsHost = Url();
        return hosts;
    }
    Engine::HttpAnswer Answer(const Engine::HttpCall& call) {
        calls.push_back(call);
        // Runs before the answer is chosen, so a test can change the status or the data for this
        // very call.
        onCall(call);
        if (status != 200) return {.status = status};
        if (call.path == "/api/v1/games/42/popups") {
            const auto found = popups.find(std::string(call.Query("ids")));
            // An unknown id isn't an HTTP error. It gives a 200 with an empty list, unless
            // extraPopups adds something.
            Engine::Json list = Engine::Json::array();
            if (found != popups.end()) list.push_back(found->second);
            for (const std::string& id : extraPopups) list.push_back(popups.at(id));
            return {.body = Engine::JsonText({{"popups", list}})};
        }
        if (call.path == "/api/v1/games/42/offers") {
            return {.body = Engine::JsonText({{"TraceId", "t1"}, {"Offers", offers}})};
        }
        const auto picture = pictures.find(call.path);
        return picture == pictures.end() ? Engine::HttpAnswer{.status = 404}
                                         : Engine::HttpAnswer{.body = picture->second, .contentType = "image/png"};
    }
    int CallsOf(const std::string& path) const { return int(std::ranges::count(calls, path, &Engine::HttpCall::path)); }
    /// Adds an announcement with one picture.
    Engine::Json& AddPopup(const std::string& id) {
        const std::vector<std::byte> png = Engine::EncodePng(Engine::Picture(4, 2, 0xFF0000FF));
        // The size is passed explicitly because a PNG contains zero bytes, which would otherwise
        // end the string.
        pictures["/" + id + ".png"] = std::string(reinterpret_cast<const char*>(png.data()), png.size());
        // The placeholder in the HTML matches templateKey, so the tool can put the name of the
        // downloaded picture there. The reference that is returned lets a test add fields, and it
        // stays valid when more popups are added.
        return popups[id] = {{"id", id},
                             {"hashHtml", "1"},
                             {"html", "<img src=\"{{background-image}}\">"},
                             {"images",
                              {{{"key", "resources/back.png"},
                                {"url", Url() + "/" + id + ".png"},
                                {"templateKey", "background-image"}}}}};
    }
    std::filesystem::path Folder() const { return world.Options().data / "_popuptool"; }
};
