/*
 * Builds a grid of keys on first opening, moves a choice over it and sends the chosen key as a key
 * event to the input system, so the selected text field receives it like typing. Open must come
 * first, because it makes the keys that Move, WriteChosen and Show look up through Chosen. The
 * choice is kept as a grid cell (row, column) rather than as a key. After each change to the
 * choice, the page or the capitals, Show redraws all keys from that state.
 */
#include "ui/framework/overlays/LetterBoard.h"

#include <sstream>

#include "core/utilities/FormatUtils.h"
#include "engine/base/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Screen.h"
#include "engine/ui/Style.h"
#include "libs/localization/LocalizationManager.h"
#include "ui/framework/overlays/KeyNavigation.h"

namespace Stratolance {
namespace {

using Does = Engine::KeyEvent::Key;
const Engine::RegisterComponents<LetterBoard> registered;

// The first four rows. Each string needs Columns characters, because MakeKeys reads them by index.
// The fifth row holds the wider function keys.
constexpr const char* Letters[] = {"1234567890", "qwertyuiop", "asdfghjkl-", "zxcvbnm.@_"};
constexpr int Columns = 10, Rows = 5;
constexpr float KeyWidth = 104, KeyHeight = 80, Margin = 20;
/// Internal codes of the keys that switch to capitals and to the other page.
constexpr Does Capitals = Does::Home, OtherPage = Does::Tab;

}  // namespace

// Every grid cell must belong to a key, since Chosen dereferences its search result unchecked. The
// last row therefore has five keys of two columns each, which fill all ten.
void LetterBoard::MakeKeys() {
    // Letters separated by spaces
    std::istringstream more(Dravo::LocalizationManager::GetLocalizedString("moreLetters"));
    std::string names[2] = {"abc"};
    for (int line = 0; line < Rows - 1; ++line) {
        for (int i = 0; i < Columns; ++i) {
            std::string other;
            more >> other;
            // The page key is labelled with the first three letters of the other page. On that
            // page it shows "abc" instead. If the text has too few letters, the remaining keys
            // stay empty there and type nothing.
            if (line == 0 && i < 3) names[1] += other;
            keys.push_back({{std::string(1, Letters[line][i]), other}, Does::Text, line, i, 1, {}});
        }
    }
    keys.push_back({{}, Capitals, Rows - 1, 0, 2, {}});
    keys.push_back({{names[1], names[0]}, OtherPage, Rows - 1, 2, 2, {}});
    keys.push_back({{" ", " "}, Does::Text, Rows - 1, 4, 2, {}});
    keys.push_back({{}, Does::Backspace, Rows - 1, 6, 2, {}});
    keys.push_back({{}, Does::Enter, Rows - 1, 8, 2, {}});
    for (Key& key : keys) {
        Engine::Entity& place = Engine::Entity::Create("Key", &Owner());
        place.Add<Engine::Image>().SetPicture("input");
        // Keys are 8 pixels smaller than their cells, which leaves a gap between neighbours. A key
        // of two columns is 2 * 104 - 8 = 200 wide.
        Engine::RectTransform::Of(place).Dock(
            Engine::Side::TopLeft, {KeyWidth * float(key.columns) - 8, KeyHeight - 8},
            {Margin + KeyWidth * float(key.column), Margin + KeyHeight * float(key.row)});
        Engine::Entity& face = Engine::Entity::Create("Face", &place);
        Engine::RectTransform::Of(face).Fill(14);
        if (key.does == Does::Text || key.does == OtherPage) {
            auto& text = face.Add<Engine::Text>();
            text.SetStyle("body");
            text.SetAlign(Engine::Side::Center);
            key.face = &text;
        } else {
            auto& picture = face.Add<Engine::Image>();
            picture.SetFit(Engine::Image::Fit::Inside);
            picture.SetPicture(key.does == Capitals          ? "icon-arrow-up"
                               : key.does == Does::Backspace ? "icon-arrow-left"
                                                             : "icon-check");
            key.face = &picture;
        }
    }
}

// Something must be selected already, as its control becomes the field to write in.
void LetterBoard::Open() {
    if (keys.empty()) MakeKeys();
    row = 1;
    column = Columns / 2;
    Owner().SetActive(true);
    field = Engine::InterfaceInput::Of(GetWorld()).Selected()->Get<Engine::Control>();
    const auto* text = dynamic_cast<const Engine::InputField*>(field.Get());
    // An empty field starts with one capital letter, and so does a control that isn't an input
    // field.
    capitals = isFirstLetter = !text || text->GetText().empty();
    // The y axis points up, so a small y means the lower half. The keyboard then goes to the top.
    const bool isLow = !field || KeyNavigation::CenterOf(*field).y < Engine::Screen::Of(GetWorld()).Height() / 2;
    Engine::RectTransform::Of(Owner()).Dock(isLow ? Engine::Side::Top : Engine::Side::Bottom,
                                            {KeyWidth * Columns + 2 * Margin - 8, KeyHeight * Rows + 2 * Margin - 8},
                                            {0, Margin});
    Show();
}

// Stays open only while the field is selected, wants text and isn't covered.
void LetterBoard::OnFrame() {
    Engine::InterfaceInput& input = Engine::InterfaceInput::Of(GetWorld());
    const bool isWriting = field && input.WantsText() && input.Selected() == &field->Owner();
    if (isWriting && KeyNavigation::CanBePressed(*field)) return;
    if (isWriting) input.Select(nullptr);  // a popup covers the field and has to be answered first
    Close();
}

LetterBoard::Key& LetterBoard::Chosen() {
    return *std::ranges::find_if(keys, [this](const Key& key) {
        return key.row == row && column >= key.column && column < key.column + key.columns;
    });
}

std::string LetterBoard::LetterOf(const Key& key) const {
    const std::string& letter = key.letters[page];
    return capitals ? Engine::ToUpper(letter, FormatUtils::LocalCultureInfo()) : letter;
}

// Steps off the edge of the whole key, so a wide key takes one step, and wraps around at the
// borders. From the last key in the bottom row, right gives 8 + 2 = 10, which becomes column 0. Up
// and down keep the column: from column 5, down to the space key and up again returns to column 5.
void LetterBoard::Move(Engine::Vector2 direction) {
    const Key& from = Chosen();
    if (direction.x > 0) column = from.column + from.columns;
    if (direction.x < 0) column = from.column - 1;
    column = (column + Columns) % Columns;
    row = (row + Rows + (direction.y < 0) - (direction.y > 0)) % Rows;
    Show();
}

void LetterBoard::Follow(Engine::Vector2 stick, float seconds) {
    constexpr float Interval = 0.2f;
    wait -= seconds;
    // Letting go of the stick clears the wait, so the next tilt moves at once. A held stick moves
    // every 0.2 seconds, along its stronger axis only.
    if (Length(stick) < 0.5f) wait = 0;
    if (Length(stick) < 0.5f || wait > 0) return;
    wait = Interval;
    const bool sideways = std::abs(stick.x) > std::abs(stick.y);
    Move(sideways ? Engine::Vector2{stick.x, 0} : Engine::Vector2{0, stick.y});
}

void LetterBoard::WriteChosen() {
    const Key& key = Chosen();
    if (key.does == Capitals) {
        capitals = !capitals;
        // A choice made by hand lasts until the key is pressed again, not just for one letter.
        isFirstLetter = false;
    } else if (key.does == OtherPage) {
        page = 1 - page;
    } else if (key.does != Does::Text || !key.letters[page].empty()) {
        Engine::InterfaceInput::Of(GetWorld()).Push({key.does, LetterOf(key)});
        // Only typed text uses up the automatic capital. Deleting or confirming leaves it on.
        if (key.does == Does::Text && std::exchange(isFirstLetter, false)) capitals = false;
    }
    Show();
}

void LetterBoard::Show() {
    const Engine::Style& style = Engine::Style::Of(GetWorld());
    for (Key& key : keys) {
        const bool chosen = &key == &Chosen();
        key.face->Owner().Parent()->Get<Engine::Image>()->SetPicture(chosen ? "option-on" : "input");
        key.face->SetColor(style.GetColor(key.does == Capitals && capitals && !chosen ? "accent" : "text"));
        if (key.does != Does::Text && key.does != OtherPage) continue;
        // The cast relies on MakeKeys giving a Text face to exactly the keys that pass the check
        // above. Change both conditions together.
        static_cast<Engine::Text&>(*key.face).SetText(LetterOf(key));
    }
}

}  // namespace Stratolance
