/*
 * Drives a WebView with a fake page in place of the device's browser. Calls from the view to the
 * page are recorded in one list, and what the view reports to its listeners in another. The test
 * plays the browser's part by calling the page's callbacks OnFinished, OnLink and OnCloseRequest.
 */
#include "libs/mailbox/WebView.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/world/World.h"

using namespace Dravo;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Records the calls it receives.
class FakePage : public WebView::IWebPage {
public:
    explicit FakePage(std::vector<std::string>& calls) : calls(calls) {}
    // Makes the moment visible at which the view gives up its page.
    ~FakePage() override { calls.push_back("gone"); }
    void ClearCache() override { calls.push_back("clear"); }
    void Load(const std::string& url) override { calls.push_back("load " + url); }
    void LoadHtml(const std::string& html) override { calls.push_back("html " + html); }
    void RunScript(const std::string& script, std::function<void(const std::string&)> answer) override {
        calls.push_back(script);
        // Answers at once, within the call.
        answer("0");
    }
    void Show(bool, float) override { calls.push_back("show"); }
    void Hide(bool, float) override { calls.push_back("hide"); }
    // The constant true shows at the end of the test that a view without a page doesn't ask it.
    bool CanGoBack() const override { return true; }
    void GoBack() override { calls.push_back("back"); }

private:
    // Belongs to the test and has to outlive the page, because even the destructor writes to it.
    std::vector<std::string>& calls;
};

}  // namespace

TEST(WebView, ShowsPagesAndPassesLinksOn) {
    Engine::World world;
    std::vector<std::string> calls;
    FakePage* page = nullptr;
    WebView::SetPageFactory([&](auto&) {
        auto made = std::make_unique<FakePage>(calls);
        // The view owns the page, so this pointer is valid only until "gone" is recorded.
        page = made.get();
        return made;
    });
    auto view = WebView::Builder()
                    .WithFailHtml("sorry")
                    .WithSupportedSchemes({"game"})
                    .WithJavascriptParameters({{"name", "\"me\""}})
                    .WithOptions({WebView::EnableBounceEffect, WebView::OpenLinksInExternalBrowser})
                    .Build();
    auto setSdk = [&](int level) {
        Engine::Device::Of(world).SetClass("DeviceInfo", [level](auto, auto&, auto&) { return Engine::Json(level); });
    };
    // The level is read anew by Open(): 20 yields no page, and after the change to 0 the same view
    // opens one.
    setSdk(20);
    view->Open();
    EXPECT_FALSE(page) << "this version of the device has no web view";
    setSdk(0);  // Version 0 means that the device isn't a phone.

    std::vector<std::string> heard;
    auto messages = view->OnMessageReceived.Subscribe([&](const WebView::WebViewMessage& message) {
        heard.push_back(message.scheme + " " + message.path + Engine::ToJsonText(message.args));
    });
    auto fails = view->OnPageLoadFail.Subscribe([&](const std::string& url) { heard.push_back("failed " + url); });
    view->Open();
    view->Load("https://news", {{"a b", "1&2"}});
    view->Show(true, 1);
    // The second call must not reach the page, as "show" is expected once.
    view->Show(true, 1);
    // A successful load runs main() with the parameters as JSON. The 404 that follows is reported
    // to the listener and replaced by the fail page.
    page->OnFinished(200, "https://news");
    page->OnFinished(404, "https://more");
    // Covers three kinds of arguments: "f%201" is decoded to "f 1", "open" without a value becomes
    // an empty text, and the invalid escape "%zz" stays as it is.
    page->OnLink("game://store/jets?id=f%201&open&x=%zz");
    // Closing hides the page and destroys it, so the pointer must not be used from here on.
    page->OnCloseRequest();
    EXPECT_THAT(heard, ElementsAre("failed https://more", R"(game store/jets{"id":"f 1","open":"","x":"%zz"})"));
    EXPECT_THAT(calls, ElementsAre("clear", "load https://news?a%20b=1%262", "show", R"(main({"name":"\"me\""});)",
                                   "html sorry", "hide", "gone"));
    // Both calls have to work without a page.
    view->Hide();
    EXPECT_FALSE(view->CanGoBack());
}
