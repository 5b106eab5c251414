/*
 * Lays out one page with a strip of aircraft cards at the top and three panels below it, for a
 * ranking, a chat and offers. OnCreate makes the canvas and a view that holds the four scrolling
 * widgets; each Show method then moves one widget to its place and fills it. The chat and the
 * offers are filled from a template object, the other two from entities built one by one. In
 * headless runs, a coroutine finally selects a card and pushes pointer events, so that the widgets
 * react as they would to a finger.
 */
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/MakeView.h"
#include "engine/ui/Screen.h"
#include "engine/world/World.h"
#include "ui/framework/scroll/Carousel.h"
#include "ui/framework/scroll/DynamicScroll.h"
#include "ui/framework/scroll/ScrollElementPositionNotifier.h"
#include "ui/framework/scroll/ScrollViewSelection.h"
#include "ui/framework/scroll/SnapScroll.h"

using namespace Engine;
using namespace Stratolance;

namespace {
Image& AddBox(Entity& parent, Sprite look) {
    auto& image = Entity::Create("Box", &parent).Add<Image>();
    image.SetPicture(std::move(look));
    // Pictures and texts made by these helpers take no pointer events, so a press on them reaches
    // the button or scroll area behind them.
    image.SetRaycastTarget(false);
    return image;
}
Text& AddText(Entity& parent, std::string text, std::string style, Side align = Side::Left) {
    auto& label = Entity::Create("Text", &parent).Add<Text>();
    label.SetStyle(std::move(style));
    label.SetText(std::move(text));
    label.SetAlign(align);
    label.SetRaycastTarget(false);
    return label;
}

struct Message {
    const char *author, *text;
};
// Chat rows pick their message by index modulo the size of this list, so it must not be empty:
// with eight entries, row 9 shows entry 1. Short, long and non-Latin texts give rows of different
// heights.
const std::vector<Message> messages{
    {"SkyHunter", "Anyone up for a payload match? We need one more to fill the squadron."},
    {"Nadja", "Give me two minutes, my turbine upgrade is nearly delivered."},
    {"Kōji", "いつでもいいよ！"},
    {"SkyHunter", "Great. Bring flares, the last team had nothing but heat seekers."},
    {"Maverique",
     "Who took out the carrier at the end? That was a beautiful run, right between the two islands and "
     "under the arch. I have watched the replay three times."},
    {"Nadja", "That was me :)"},
    {"Ömer", "Tebrikler!"},
    {"SkyHunter", "Ready when you are."},
};

struct MessageRow final : DynamicScrollItem {
    Ref<Text> author, text;
    Ref<Image> bubble;
    void Describe(Fields& fields) override { fields("author", author)("text", text)("bubble", bubble); }
};
struct OfferCard final : Component {
    Ref<Image> picture;
    Ref<Text> title, price;
    void Describe(Fields& fields) override { fields("picture", picture)("title", title)("price", price); }
};
struct ScrollTourView final : Component {
    Ref<ScrollViewSelection> aircraft;
    Ref<ScrollArea> ranking;
    Ref<DynamicScroll> chat;
    Ref<Carousel> offers;
    void Describe(Fields& fields) override {
        fields("aircraft", aircraft)("ranking", ranking)("chat", chat)("offers", offers);
    }
};

/// Shows the scrolling widgets with typical content. In headless runs, it taps, drags and adds messages by itself.
class ScrollTour final : public Component {
public:
    void OnCreate() override {
        canvas = &Entity::Create("Tour");
        canvas->Add<Canvas>();
        auto& background = AddBox(*canvas, "background-archipelago");
        background.SetFit(Image::Fit::Cover);
        background.GetRect().Fill();
        AddBox(*canvas, "backdrop").GetRect().Fill();
        view = &MakeView<ScrollTourView>();
        ShowAircraft();
        ShowRanking(Panel(0, "Leaderboard"));
        ShowChat(Panel(1, "Squadron chat"));
        ShowOffers(Panel(2, "Offers"));
        if (!GetWorld().Options().realTime) StartRoutine(Play());
    }

private:
    Entity& Panel(int column, const char* title) {
        auto& panel = AddBox(*canvas, "panel");
        // Each panel takes a third of the width and the lower 56 percent of the height: column 1
        // reaches from 1/3 to 2/3. The offsets below leave 40 at the outer edges and 12 on each
        // inner side, so neighbours are 24 apart.
        panel.GetRect().SetAnchors({float(column) / 3, 0}, {float(column + 1) / 3, 0.56f});
        panel.GetRect().SetOffsetMin({column == 0 ? 40.0f : 12.0f, 32});
        panel.GetRect().SetOffsetMax({column == 2 ? -40.0f : -12.0f, 0});
        AddText(panel.Owner(), title, "heading").GetRect().Dock(Side::TopLeft, {500, 72}, {28, 4});
        return panel.Owner();
    }
    static void Put(Component& widget, Entity& panel) {
        widget.Owner().SetParent(&panel, false);
        // The 76 at the top keep the widget clear of the panel's heading, which is 72 high and
        // starts 4 below the edge.
        RectTransform::Of(widget.Owner()).Fill(16, 76, 16, 16);
    }

    void ShowAircraft() {
        ScrollViewSelection& strip = *view->aircraft;
        strip.Owner().SetParent(canvas, false);
        auto& rect = RectTransform::Of(strip.Owner());
        // The strip begins at 58 percent of the height, just above the panels, which end at 56. A
        // change to one value needs a look at the other.
        rect.SetAnchors({0, 0.58f}, {1, 1});
        rect.SetOffsetMin({40, 0});
        rect.SetOffsetMax({-40, -24});
        static constexpr const char* names[] = {"Dart",    "Titan",   "Shadow", "Falcon",  "Comet",
                                                "Kestrel", "Harpoon", "Orca",   "Mistral", "Vanguard"};
        // The bound must equal the number of names. The index also serves as the card's identity
        // in Select and Highlight.
        for (int i = 0; i < 10; ++i) {
            auto& card = Entity::Create(names[i], &strip.Content()->Owner()).Add<Button>();
            card.SetStyle("tab");
            // Minimum and preferred size are equal, so the layout cannot squeeze the cards to fit
            // the strip and there is something to scroll.
            auto& wish = card.Owner().Add<LayoutElement>();
            wish.minWidth = wish.preferredWidth = 420;
            wish.minHeight = wish.preferredHeight = 380;
            std::string id = names[i];
            // Picture names begin with a small letter: "Titan" becomes "titan_Thumbnail".
            id[0] = char(std::tolower(id[0]));
            AddBox(card.Owner(), id + "_Thumbnail").GetRect().Dock(Side::Center, {384, 240}, {0, 0});
            AddText(card.Owner(), names[i], "heading").GetRect().Dock(Side::TopLeft, {300, 56}, {24, 12});
            // Two neighbouring aircraft share a tier, by integer division: indices 0 and 1 give
            // tier 1, index 9 gives tier 5.
            AddText(card.Owner(), "Tier " + std::to_string(i / 2 + 1), "caption", Side::Right)
                .GetRect()
                .Dock(Side::TopRight, {120, 56}, {24, 12});
            AddText(card.Owner(), i < 4 ? "<color=#37C871>Owned</color>" : "<sprite name=\"icon-soft\"> 48,500", "body")
                .GetRect()
                .Dock(Side::BottomLeft, {300, 56}, {24, 12});
            cards.push_back(&card.GetRect());
            // The index is captured by value, because the loop variable no longer exists when the
            // card is clicked.
            actions += card.OnClick.Subscribe([this, i] { Select(i); });
        }
        // Called after the loop, when the list of cards is complete. The starting index, 2 for
        // "Shadow", is given here and to Highlight, since Highlight changes only the styles.
        strip.SetUp(cards, 2);
        Highlight(2);
    }
    // Clicks and the simulated input both come through here, so that the strip's selection and the
    // highlighted card stay the same.
    void Select(int index) {
        view->aircraft->SelectedOnClick(index);
        Highlight(index);
    }
    void Highlight(int index) {
        // Restyles all cards, so the previous one loses its mark without anyone having to remember
        // which it was.
        for (size_t i = 0; i < cards.size(); ++i) {
            cards[i]->Get<Button>()->SetStyle(int(i) == index ? "option-selected" : "tab");
        }
    }

    static Image& Row(Entity& parent, int rank, bool own) {
        static constexpr const char* names[] = {"Aurélie", "SkyHunter", "Nadja", "Kōji", "Ömer", "Maverique", "Lupo"};
        static constexpr const char* flags[] = {"Flags/FR", "Flags/US", "Flags/PL", "Flags/JP",
                                                "Flags/TR", "Flags/BR", "Flags/IT"};
        auto& row = AddBox(parent, own ? "option-on" : "card");
        // Anchors and pivot lie at the top edge, so a position of -76 puts the top of the row 76
        // below the top of its parent.
        row.GetRect().SetAnchors({0, 1}, {1, 1});
        row.GetRect().SetPivot({0.5f, 1});
        row.GetRect().SetSizeDelta({0, 68});
        // Name and flag share this index, so both lists must have seven entries in the same order.
        // Rank 1 gives "SkyHunter" with the US flag, and rank 7 wraps to "Aurélie".
        size_t player = size_t(rank) % 7;
        AddText(row.Owner(), std::to_string(rank), "button").GetRect().Dock(Side::Left, {60, 60}, {20, 0});
        AddBox(row.Owner(), flags[player]).GetRect().Dock(Side::Left, {48, 32}, {84, 0});
        AddText(row.Owner(), own ? "You" : names[player], "body").GetRect().Dock(Side::Left, {260, 60}, {152, 0});
        // Points fall by 137 with each rank: rank 1 has 9663 and rank 40 still has 4320.
        AddText(row.Owner(), std::to_string(9800 - rank * 137), "button", Side::Right)
            .GetRect()
            .Dock(Side::Right, {120, 60}, {20, 0});
        return row;
    }
    void ShowRanking(Entity& panel) {
        ScrollArea& list = *view->ranking;
        Put(list, panel);
        constexpr int Players = 40, Own = 17;
        constexpr float Step = 76;
        // A row is 68 high and starts 76 after the one before, which leaves gaps of 8. The last
        // row needs no gap, hence 40 * 76 - 8 = 3032.
        list.Content()->SetHeight(Players * Step - 8);
        RectTransform* ownRow = nullptr;
        for (int i = 0; i < Players; ++i) {
            RectTransform& row = Row(list.Content()->Owner(), i + 1, i + 1 == Own).GetRect();
            row.SetAnchoredPosition({0, -Step * float(i)});
            // Ranks count from 1 and rows from 0, so rank 17 is row 16, at -1216. The pointer is
            // dereferenced below, so the own rank must lie between 1 and the number of players.
            if (i + 1 == Own) ownRow = &row;
        }
        using enum ScrollElementPositionNotifier::ViewPortRelativePosition;
        // These two copies of the player's row are children of the list and not of its content, so
        // they stay in place while the content scrolls.
        Entity& above = Row(list.Owner(), Own, true).Owner();
        Entity& below = Row(list.Owner(), Own, true).Owner();
        // Overrides the top anchors set by Row, so that this copy sits at the bottom edge.
        RectTransform::Of(below).SetAnchors({0, 0}, {1, 0});
        RectTransform::Of(below).SetPivot({0.5f, 0});
        notifier = std::make_unique<ScrollElementPositionNotifier>(list, *ownRow, [&above, &below](auto position) {
            // At most one copy is visible: the upper one when the real row has left at the top,
            // the lower one when it is further down. For other positions both are hidden.
            above.SetActive(position == ABOVE);
            below.SetActive(position == BELOW);
        });
    }

    void ShowChat(Entity& panel) {
        DynamicScroll& chat = *view->chat;
        Put(chat, panel);
        // This row is the template for the chat's items and also the ruler for their heights. It
        // is therefore hidden below but not destroyed, as the measuring lambda keeps a reference
        // to it.
        auto& row = Entity::Create("Message", canvas).Add<MessageRow>();
        row.GetRectTransform().SetAnchors({0, 1}, {1, 1});
        row.GetRectTransform().SetSizeDelta({0, 100});
        row.bubble = &AddBox(row.Owner(), "card");
        row.bubble->GetRect().Fill();
        row.author = &AddText(row.Owner(), "", "caption");
        row.author->GetRect().Fill(20, 10, 20, 0);
        row.author->SetAlign(Side::TopLeft);
        row.text = &AddText(row.Owner(), "", "body", Side::TopLeft);
        row.text->SetTags(false);
        row.text->GetRect().Fill(20, 40, 20, 10);
        row.text->SetFontSize(26);
        row.Owner().SetActive(false);
        // The panel and the widget have only just been given their anchors. Without a layout pass
        // now, the viewport width read next would not reflect them.
        LayOutNow();
        // Subtracts the text's insets of 20 on the left and right, so that lines are measured with
        // the breaks they have on screen.
        float width = chat.Viewport().Width() - 40;
        chat.Setup(
            row, {},
            [](DynamicScrollItem& item, int index) {
                // The items are made from the template row, which is a MessageRow, so the cast
                // holds.
                auto& shown = static_cast<MessageRow&>(item);
                const Message& message = messages[size_t(index) % messages.size()];
                shown.author->SetText(message.author);
                shown.text->SetText(message.text);
            },
            [&row, width](int index) {
                // The text's insets take 40 above, where the author stands, and 10 below; 56
                // leaves 6 to spare. A text measured at 60 gives a row of 116. The font size must
                // be set on the template before this runs.
                return row.text->Measure(messages[size_t(index) % messages.size()].text, width).y + 56;
            });
        chat.Prepare(100, 10, 72, DynamicScroll::StartingPosition::Bottom);
    }

    void ShowOffers(Entity& panel) {
        Carousel& offers = *view->offers;
        Put(offers, panel);
        auto& card = Entity::Create("Offer", canvas).Add<OfferCard>();
        card.picture = &AddBox(card.Owner(), {});
        card.picture->SetFit(Image::Fit::Inside);
        card.picture->GetRect().Fill(80, 24, 80, 130);
        card.title = &AddText(card.Owner(), "", "heading", Side::Center);
        card.title->GetRect().Dock(Side::Bottom, {480, 56}, {0, 70});
        card.price = &AddText(card.Owner(), "", "body", Side::Center);
        card.price->GetRect().Dock(Side::Bottom, {480, 56}, {0, 18});
        struct Offer {
            const char *picture, *title, *price;
        };
        for (const Offer& offer : {Offer{"icon-chest", "Epic supply box", "<sprite name=\"icon-hard\"> 450"},
                                   {"missile_fast_3", "20 fast missiles", "<sprite name=\"icon-soft\"> 12,000"},
                                   {"orca_Thumbnail", "Orca with paint job", "4.99 €"}}) {
            offers.AddCard<OfferCard>(card, [&](OfferCard& one) {
                one.picture->SetPicture(offer.picture);
                one.title->SetText(offer.title);
                one.price->SetText(offer.price);
            });
        }
        // Hidden only after the three cards have been made from it, so that they start out from an
        // active card.
        card.Owner().SetActive(false);
        auto& snap = offers.Owner().GetInChildren<ScrollArea>(true)->Owner().Add<SnapScroll>();
        // Must equal the number of offers added above.
        snap.itemCount = 3;
        snap.curve = Curve::EaseInOut();
    }

    // Simulated input

    Routine Drag(Vector2 from, Vector2 way) {
        // Start and way are fractions of the screen, with y pointing up as in the anchors.
        // Multiplying by the size makes them positions for any resolution.
        auto& input = InterfaceInput::Current();
        Vector2 screen = Screen::Current().Size();
        input.Push({PointerEvent::Kind::Down, from * screen, 0, {}, false});
        for (int i = 1; i <= 12; ++i) {
            // One move per frame makes the widgets see a gradual drag rather than a jump. A way of
            // 0.3 is covered in twelve steps of 0.025, and the last one ends exactly where the
            // pointer is released.
            co_await NextFrame{};
            input.Push({PointerEvent::Kind::Move, (from + way * (float(i) / 12)) * screen, 0, {}, false});
        }
        input.Push({PointerEvent::Kind::Up, (from + way) * screen, 0, {}, false});
    }
    Routine Play() {
        co_await Seconds{1};
        Select(4);
        co_await Seconds{1};
        // The starting points must lie inside the intended widget: x = 0.15 is in the ranking, 0.5
        // in the chat and 0.9 in the offers, while y = 0.8 further down hits the aircraft strip.
        // Awaiting each drag keeps two of them from overlapping.
        co_await Drag({0.15f, 0.1f}, {0, 0.3f});
        co_await Drag({0.9f, 0.3f}, {-0.2f, 0});
        view->chat->AddItem();
        co_await Seconds{1};
        co_await Drag({0.15f, 0.1f}, {0, 0.3f});
        co_await Drag({0.5f, 0.4f}, {0, -0.3f});
        co_await Drag({0.5f, 0.8f}, {-0.3f, 0});
    }

    Entity* canvas = nullptr;
    ScrollTourView* view = nullptr;
    // In the order of creation, so that a card's position in this list is the index used by Select
    // and Highlight.
    std::vector<RectTransform*> cards;
    Subscriptions actions;
    std::unique_ptr<ScrollElementPositionNotifier> notifier;
};

const RegisterComponents<MessageRow, OfferCard, ScrollTourView, ScrollTour> registered;
}  // namespace
