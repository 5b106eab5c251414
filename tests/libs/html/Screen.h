/*
 * Replaces the platform under the HTML container by one with fixed measures, so that tests can
 * state exact positions. Screen connects the parts: it owns the adapter and the container, loads
 * the HTML, lays it out and collects errors, refresh requests and the cursor. Downloads wait in
 * the adapter's lists until a test calls their callbacks. Painting goes to a fresh PlainGraphics,
 * whose text is the result. Nothing is laid out or painted again by itself after a download, so a
 * test has to ask for it.
 */
#pragma once

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include <fmt/format.h>

#include "libs/html/boxes/DomUtils.h"
#include "libs/html/container/HtmlContainerInt.h"

namespace Html {

/// A font whose letters are all 10 wide and 20 high, whatever its size.
struct PlainFont final : RFont {
    double Height() const override { return 20; }
    double Ascent() const override { return 15; }
    double UnderlineOffset() const override { return 17; }
    double GetWhitespaceWidth() const override { return 10; }
    double MeasureString(std::string_view text) const override {
        // Skips the continuation bytes of UTF-8, so "•" with its three bytes is 10 wide like any
        // other letter.
        return 10 * double(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
    }
    Fit MeasureString(std::string_view text, double maxWidth) const override {
        // Rounds to the nearest letter, so the result can be wider than maxWidth: 26 gives 2.6 +
        // 0.5, thus 3 letters and a width of 30. It never exceeds the length of the text.
        const size_t count = std::min(size_t(maxWidth / 10 + 0.5), text.size());
        return {count, 10 * double(count)};
    }
};

struct PlainImage final : RImage {
    explicit PlainImage(double width, double height) : width(width), height(height) {}
    double Width() const override { return width; }
    double Height() const override { return height; }
    double width, height;
};

/// A platform that finishes downloads only when the test says so.
struct PlainAdapter final : RAdapter {
    PlainAdapter() : RAdapter({400, 300}) {}

    // Stores the callbacks in the adapter instead of in itself, because the caller owns the
    // downloader and tests can reach only the adapter.
    struct Downloader final : IPageDownloader {
        explicit Downloader(PlainAdapter& adapter) : adapter(adapter) {}
        // Drops the callbacks together with the downloader, so none can be called later through
        // the adapter. The adapter must therefore outlive its downloaders.
        ~Downloader() override {
            adapter.images.clear();
            adapter.texts.clear();
        }
        void DownloadImage(const std::string& address, ImageCallback callback) override {
            adapter.images.emplace_back(address, std::move(callback));
        }
        void DownloadText(const std::string& address, TextCallback callback) override {
            adapter.texts.emplace_back(address, std::move(callback));
        }
        PlainAdapter& adapter;
    };

    std::shared_ptr<RFont> CreateFont(const std::string&, double, RFontStyle) override {
        return std::make_shared<PlainFont>();
    }
    std::unique_ptr<IPageDownloader> CreateDownloader() override { return std::make_unique<Downloader>(*this); }
    void SetToClipboard(const std::string& text) override { clipboard = text; }
    void SetToClipboard(const RImage&) override { clipboard = "an image"; }
    // "black" is the only name with a colour of its own here. Other colours in tests are written
    // as numbers.
    RColor GetColorInt(std::string_view name) const override { return name == "black" ? RColor::Black : RColor(); }

    // Address and callback of each request, in the order of the requests. Entries stay after their
    // callback was called, so an index keeps its meaning.
    std::vector<std::pair<std::string, IPageDownloader::ImageCallback>> images;
    std::vector<std::pair<std::string, IPageDownloader::TextCallback>> texts;
    std::string clipboard;
};

/// Records what is painted as text.
struct PlainGraphics : RGraphics {
    // The area is always 400 x 300, even if a Screen was made with another width.
    PlainGraphics() : RGraphics({0, 0, 400, 300}) {}

    using RGraphics::DrawRectangle;
    // Font and colour are left out. The format {:g} writes 20 and 180.5 without needless zeros,
    // and each entry ends with a space, as the expected strings do.
    void DrawString(std::string_view text, const RFont&, RColor, RPoint at, bool) override {
        drawn += fmt::format("{}@{:g},{:g} ", text, at.x, at.y);
    }
    // The colour is written with its opacity first, so #ffffff becomes FFFFFFFF. Then come the
    // width and both ends.
    void DrawLine(const RPen& pen, RPoint from, RPoint to) override {
        drawn += fmt::format("line{:08X}:{:g}:{:g},{:g}-{:g},{:g} ", pen.color.Value(), pen.width, from.x, from.y, to.x,
                             to.y);
    }
    // This override would hide the other overloads of the base class without the using declaration
    // above.
    void DrawRectangle(const RBrush& brush, const RRect& area) override {
        drawn += fmt::format("fill{:08X}:{:g},{:g},{:g},{:g} ", brush.color.Value(), area.x, area.y, area.width,
                             area.height);
    }
    void DrawPolygon(const RBrush& brush, std::span<const RPoint> corners) override {
        drawn += fmt::format("polygon{:08X}:{} ", brush.color.Value(), corners.size());
    }
    void DrawImage(const RImage&, const RRect& area) override {
        drawn += fmt::format("image:{:g},{:g},{:g},{:g} ", area.x, area.y, area.width, area.height);
    }
    // The area is what gets filled, the origin is the place of one tile from which the others
    // follow.
    void DrawTiles(const RImage&, const RRect& area, RPoint origin) override {
        drawn += fmt::format("tiles:{:g},{:g},{:g},{:g}@{:g},{:g} ", area.x, area.y, area.width, area.height, origin.x,
                             origin.y);
    }
    std::string drawn;
};

/// A page laid out on a screen 400 wide and 300 high. The body has no margin, which keeps the expected lengths simple.
struct Screen : RControl {
    explicit Screen(const std::string& html, double width = 400) {
        container.RenderError.Add(
            [this](HtmlRenderErrorType, const std::string& message) { errors += message + "\n"; });
        container.Refresh.Add([this](bool layout) { refreshes += layout ? "layout " : "paint "; });
        container.SetMaxSize({width, 300});
        container.SetPageSize({width, std::numeric_limits<double>::infinity()});
        container.SetAddress("https://example.com/news/today");
        Show(html);
    }
    void Show(const std::string& html) {
        // The resets come before the page's own styles, so a page can still override them, for
        // example with a margin for its body.
        container.SetHtml("<style>body { margin: 0 } p { margin: 0 } table { border-spacing: 0 }</style>" + html);
        container.PerformLayout();
    }

    std::string Painted() {
        // Starts with empty graphics, so the result holds this painting alone.
        PlainGraphics graphics;
        container.PerformPaint(graphics);
        return graphics.drawn;
    }
    /// Returns the words with their positions, such as "one@0,0 two@40,0".
    std::string Words() {
        std::string text;
        if (container.Root()) AddWords(*container.Root(), text);
        // Cuts off the last space. The minimum keeps an empty text empty.
        return text.substr(0, text.size() - std::min(text.size(), size_t(1)));
    }
    // Needs a loaded page. Throws std::out_of_range with the id as its message if there is no such
    // box.
    CssBox& operator[](std::string_view id) {
        CssBox* box = DomUtils::GetBoxById(*container.Root(), id);
        if (!box) throw std::out_of_range(std::string(id));
        return *box;
    }
    RRect AreaOf(std::string_view id) { return (*this)[id].Bounds(); }

    // Presses at one point, moves and releases at the other. The button's state changes before
    // each event, since the container gets this control and can ask it for the state. The clock
    // moves on as well: the first drag presses at 100 and releases at 100.1, the next one presses
    // at 110.1.
    void Drag(RPoint from, RPoint to) {
        left = true;
        container.HandleMouseDown(*this, from);
        now += 0.1;
        container.HandleMouseMove(*this, from);
        container.HandleMouseMove(*this, to);
        left = false;
        container.HandleMouseUp(*this, to, true);
        now += 10;
    }

    // Must be declared before the container, which takes a reference to it and is destroyed first.
    PlainAdapter adapter;
    HtmlContainerInt container{adapter};
    std::string errors, refreshes, cursor;
    bool left = false;
    double now = 100;

private:
    // Adds a box's own words before those of its children, and skips a box that isn't displayed
    // with all it contains.
    static void AddWords(const CssBox& box, std::string& text) {
        if (box.Display() == "none") return;
        for (const auto& word : box.Words()) {
            text += fmt::format("{}@{:g},{:g} ", word->IsImage() ? "#" : word->Text(), word->Left(), word->Top());
        }
        for (const auto& child : box.Boxes()) AddWords(*child, text);
    }

    bool LeftMouseButton() const override { return left; }
    bool RightMouseButton() const override { return false; }
    RPoint MouseLocation() const override { return {}; }
    double Now() const override { return now; }
    void SetCursorDefault() override { cursor = "arrow"; }
    void SetCursorHand() override { cursor = "hand"; }
    void SetCursorIBeam() override { cursor = "text"; }
    void Invalidate() override {}
};

}  // namespace Html
