/*
 * Builds a context menu for what lies under the mouse and runs the chosen command. ShowContextMenu
 * gets a menu from the adapter, picks the texts for its language, and lets the helpers add entries
 * for the link, the picture and the selection. Entries pass through AddItem, which wraps their
 * action so that errors are reported to the container. The menu is held in contextMenu from its
 * creation until an entry is chosen or the next menu replaces it.
 */
#include "libs/html/container/ContextMenuHandler.h"

#include "engine/base/Text.h"
#include "libs/html/boxes/CssBoxFrame.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/container/SelectionHandler.h"
#include "libs/html/parsing/WebReference.h"

namespace Html {

// Declared in the header, so it stays outside the unnamed namespace. The rows of Languages are
// filled by position, so a new field needs a text at the same place in each row.
struct MenuTexts {
    const char *language, *selectAll, *copy, *copyLink, *openLink, *copyImageLink, *copyImage, *saveImage, *openVideo,
        *copyVideoUrl;
};

namespace {

// English must stay first, because TextsFor falls back to the first row.
constexpr MenuTexts Languages[] = {
    {"en", "Select all", "Copy", "Copy link address", "Open link", "Copy image URL", "Copy image", "Save image as...",
     "Open video", "Copy video URL"},
    {"fr", "Tout sélectionner", "Copier", "Copier l'adresse du lien", "Ouvrir le lien", "Copier l'URL de l'image",
     "Copier l'image", "Enregistrer l'image sous...", "Ouvrir la vidéo", "Copier l'URL de l'vidéo"},
    {"de", "Alle auswählen", "Kopieren", "Link-Adresse kopieren", "Link öffnen", "Bild-URL kopieren", "Bild kopieren",
     "Bild speichern unter...", "Video öffnen", "Video-URL kopieren"},
    {"it", "Seleziona tutto", "Copia", "Copia indirizzo del link", "Apri link", "Copia URL immagine", "Copia immagine",
     "Salva immagine con nome...", "Apri il video", "Copia URL video"},
    {"es", "Seleccionar todo", "Copiar", "Copiar dirección de enlace", "Abrir enlace", "Copiar URL de la imagen",
     "Copiar imagen", "Guardar imagen como...", "Abrir video", "Copiar URL de la video"},
    {"ru", "Выбрать все", "Копировать", "Копировать адрес ссылки", "Перейти по ссылке", "Копировать адрес изображения",
     "Копировать изображение", "Сохранить изображение как...", "Открыть видео", "Копировать адрес видео"},
    {"sv", "Välj allt", "Kopiera", "Kopiera länkadress", "Öppna länk", "Kopiera bildens URL", "Kopiera bild",
     "Spara bild som...", "Öppna video", "Kopiera video URL"},
    {"hu", "Összes kiválasztása", "Másolás", "Hivatkozás címének másolása", "Hivatkozás megnyitása", "Kép URL másolása",
     "Kép másolása", "Kép mentése másként...", "Videó megnyitása", "Videó URL másolása"},
    {"cs", "Vybrat vše", "Kopírovat", "Kopírovat adresu odkazu", "Otevřít odkaz", "Kopírovat URL snímku",
     "Kopírovat snímek", "Uložit snímek jako...", "Otevřít video", "Kopírovat URL video"},
    {"da", "Vælg alt", "Kopiér", "Kopier link-adresse", "Åbn link", "Kopier billede-URL", "Kopier billede",
     "Gem billede som...", "Åbn video", "Kopier video-URL"},
    {"nl", "Alles selecteren", "Kopiëren", "Link adres kopiëren", "Link openen", "URL Afbeelding kopiëren",
     "Afbeelding kopiëren", "Bewaar afbeelding als...", "Video openen", "URL video kopiëren"},
    {"fi", "Valitse kaikki", "Kopioi", "Kopioi linkin osoite", "Avaa linkki", "Kopioi kuvan URL", "Kopioi kuva",
     "Tallena kuva nimellä...", "Avaa video", "Kopioi video URL"},
};

// Compares only the start, so a language with a region works too: "de-AT" starts with "de" and
// gets the German texts, while "pt-BR" matches no row and gets English. The result refers to the
// constant table, so its texts stay valid as long as the menu needs them.
const MenuTexts& TextsFor(std::string_view language) {
    for (const auto& texts : Languages) {
        if (Engine::StartsWithIgnoringCase(language, texts.language)) return texts;
    }
    return Languages[0];
}

}  // namespace

ContextMenuHandler::ContextMenuHandler(SelectionHandler& selectionHandler, HtmlContainerInt& container)
    : selectionHandler(selectionHandler), container(container) {}
ContextMenuHandler::~ContextMenuHandler() = default;

// Entries appear in the order link, picture, copy, select all. The actions run later, when an
// entry is chosen, so parent must still exist then.
void ContextMenuHandler::ShowContextMenu(RControl& parent, const CssRect* word, const CssBox* link) {
    contextMenu = container.Adapter().GetContextMenu();
    if (!contextMenu) return;
    const MenuTexts& texts = TextsFor(container.Adapter().Language());
    // The cast gives null for a null link as well, so isVideo is false without a link.
    const auto* frame = dynamic_cast<const CssBoxFrame*>(link);
    const bool isVideo = frame && frame->IsVideo(), selects = container.IsSelectionEnabled();
    if (word && link) AddLinkItems(*link, texts);
    // IsImage makes the static_cast valid. A video gets only the link entries, which have their
    // own texts for videos.
    if (word && word->IsImage() && !isVideo) AddImageItems(static_cast<const CssRectImage&>(*word), texts);
    if (word && selects) {
        // Copying is enabled only if the word under the mouse belongs to the selection, even if
        // other text is selected.
        AddItem(texts.copy, word->Selected(), "Failed to copy text to clipboard",
                [this] { selectionHandler.CopySelectedHtml(); });
    }
    if (selects) {
        AddItem(texts.selectAll, true, "Failed to select all text",
                [this, &parent] { selectionHandler.SelectAll(parent); });
    }
    // Happens when selection is disabled and there is neither a link nor a picture under the
    // mouse.
    if (contextMenu->ItemsCount() == 0) return;
    // The link and picture entries end with a divider. Without "select all" after them, that
    // divider would be the last thing in the menu. For a link alone, "open link" and a divider
    // become just "open link".
    if (!selects) contextMenu->RemoveLastDivider();
    contextMenu->Show(parent, parent.MouseLocation());
}

void ContextMenuHandler::AddLinkItems(const CssBox& link, const MenuTexts& texts) {
    const auto* frame = dynamic_cast<const CssBoxFrame*>(&link);
    const bool isVideo = frame && frame->IsVideo();
    AddItem(isVideo ? texts.openVideo : texts.openLink, !link.HrefLink().empty(), "Failed to open link",
            [this, &link] { container.HandleLinkClicked(link); });
    if (container.IsSelectionEnabled()) {
        CopyAddress(isVideo ? texts.copyVideoUrl : texts.copyLink, link.HrefLink(),
                    "Failed to copy link url to clipboard");
    }
    contextMenu->AddDivider();
}

void ContextMenuHandler::AddImageItems(const CssRectImage& word, const MenuTexts& texts) {
    const std::string& source = word.OwnerBox().Src();
    // Without a loaded picture the entry is disabled, which keeps the action from dereferencing
    // null. The source is copied into the action and passed along with the picture.
    AddItem(texts.saveImage, word.Image() != nullptr, "Failed to save image",
            [this, image = word.Image(), source] { container.Adapter().SaveToFile(*image, source); });
    if (container.IsSelectionEnabled()) {
        CopyAddress(texts.copyImageLink, source, "Failed to copy image url to clipboard");
        AddItem(texts.copyImage, word.Image() != nullptr, "Failed to copy image to clipboard",
                [this, image = word.Image()] { container.Adapter().SetToClipboard(*image); });
    }
    contextMenu->AddDivider();
}

// The address is resolved while the menu is built, so the action copies a finished string and
// needs neither the box nor the page's address later. An empty reference still gets an entry, but
// a disabled one.
void ContextMenuHandler::CopyAddress(const char* text, const std::string& written, const char* failure) {
    AddItem(text, !written.empty(), failure, [this, address = ResolveReference(container.Address(), written)] {
        container.Adapter().SetToClipboard(address);
    });
}

// The failure text is stored as a pointer, so it must outlive the menu. The callers pass literals.
void ContextMenuHandler::AddItem(const char* text, bool enabled, const char* failure, std::function<void()> action) {
    contextMenu->AddItem(text, enabled, [this, failure, action = std::move(action)] {
        // The member is empty while the action runs, so an action could open another menu without
        // destroying this one. The old menu is deleted at the end of the function, after any error
        // has been reported.
        const auto menu = std::move(contextMenu);  // keeps this function alive until it returns
        try {
            action();
        } catch (const std::exception& error) {
            container.ReportError(HtmlRenderErrorType::ContextMenu, failure, error.what());
        }
    });
}

}  // namespace Html
