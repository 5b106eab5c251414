#include "libs/html/container/ContextMenuHandler.h"

#include "engine/base/Text.h"
#include "libs/html/boxes/CssBoxFrame.h"
#include "libs/html/container/HtmlContainerInt.h"
#include "libs/html/container/SelectionHandler.h"

namespace Html {

struct MenuTexts {
    const char *language, *selectAll, *copy, *copyLink, *openLink, *copyImageLink, *openVideo, *copyVideoUrl;
};

namespace {

constexpr MenuTexts Languages[] = {
    {"en", "Select all", "Copy", "Copy link address", "Open link", "Copy image URL", "Open video", "Copy video URL"},
    {"fr", "Tout sélectionner", "Copier", "Copier l'adresse du lien", "Ouvrir le lien", "Copier l'URL de l'image",
     "Ouvrir la vidéo", "Copier l'URL de l'vidéo"},
    {"de", "Alle auswählen", "Kopieren", "Link-Adresse kopieren", "Link öffnen", "Bild-URL kopieren", "Video öffnen",
     "Video-URL kopieren"},
    {"it", "Seleziona tutto", "Copia", "Copia indirizzo del link", "Apri link", "Copia URL immagine", "Apri il video",
     "Copia URL video"},
    {"es", "Seleccionar todo", "Copiar", "Copiar dirección de enlace", "Abrir enlace", "Copiar URL de la imagen",
     "Abrir video", "Copiar URL de la video"},
    {"ru", "Выбрать все", "Копировать", "Копировать адрес ссылки", "Перейти по ссылке", "Копировать адрес изображения",
     "Открыть видео", "Копировать адрес видео"},
    {"sv", "Välj allt", "Kopiera", "Kopiera länkadress", "Öppna länk", "Kopiera bildens URL", "Öppna video",
     "Kopiera video URL"},
    {"hu", "Összes kiválasztása", "Másolás", "Hivatkozás címének másolása", "Hivatkozás megnyitása", "Kép URL másolása",
     "Videó megnyitása", "Videó URL másolása"},
    {"cs", "Vybrat vše", "Kopírovat", "Kopírovat adresu odkazu", "Otevřít odkaz", "Kopírovat URL snímku",
     "Otevřít video", "Kopírovat URL video"},
    {"da", "Vælg alt", "Kopiér", "Kopier link-adresse", "Åbn link", "Kopier billede-URL", "Åbn video",
     "Kopier video-URL"},
    {"nl", "Alles selecteren", "Kopiëren", "Link adres kopiëren", "Link openen", "URL Afbeelding kopiëren",
     "Video openen", "URL video kopiëren"},
    {"fi", "Valitse kaikki", "Kopioi", "Kopioi linkin osoite", "Avaa linkki", "Kopioi kuvan URL", "Avaa video",
     "Kopioi video URL"},
};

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

void ContextMenuHandler::ShowContextMenu(RControl& parent, const CssRect* word, const CssBox* link) {
    contextMenu = container.Adapter().GetContextMenu();
    if (!contextMenu) return;
    const MenuTexts& texts = TextsFor(container.Adapter().Language());
    const auto* frame = dynamic_cast<const CssBoxFrame*>(link);
    const bool isVideo = frame && frame->IsVideo(), selects = container.IsSelectionEnabled();
    if (word && link) AddLinkItems(*link, texts);
    if (word && selects && word->IsImage() && !isVideo) {
        Copy(texts.copyImageLink, word->OwnerBox().Src(), "Failed to copy image url to clipboard");
        contextMenu->AddDivider();
    }
    if (word && selects) {
        AddItem(texts.copy, word->Selected(), "Failed to copy text to clipboard",
                [this] { selectionHandler.CopySelectedHtml(); });
    }
    if (selects) {
        AddItem(texts.selectAll, true, "Failed to select all text",
                [this, &parent] { selectionHandler.SelectAll(parent); });
    }
    if (contextMenu->ItemsCount() == 0) return;
    if (!selects) contextMenu->RemoveLastDivider();
    contextMenu->Show(parent, parent.MouseLocation());
}

void ContextMenuHandler::AddLinkItems(const CssBox& link, const MenuTexts& texts) {
    const auto* frame = dynamic_cast<const CssBoxFrame*>(&link);
    const bool isVideo = frame && frame->IsVideo();
    AddItem(isVideo ? texts.openVideo : texts.openLink, !link.HrefLink().empty(), "Failed to open link",
            [this, &link] { container.HandleLinkClicked(link); });
    if (container.IsSelectionEnabled()) {
        Copy(isVideo ? texts.copyVideoUrl : texts.copyLink, link.HrefLink(), "Failed to copy link url to clipboard");
    }
    contextMenu->AddDivider();
}

void ContextMenuHandler::Copy(const char* text, const std::string& what, const char* failure) {
    AddItem(text, !what.empty(), failure, [this, what] { container.Adapter().SetToClipboard(what); });
}

void ContextMenuHandler::AddItem(const char* text, bool enabled, const char* failure, std::function<void()> action) {
    contextMenu->AddItem(text, enabled, [this, failure, action = std::move(action)] {
        const auto menu = std::move(contextMenu);  // keeps this function until it has ended
        try {
            action();
        } catch (const std::exception& error) {
            container.ReportError(HtmlRenderErrorType::ContextMenu, failure, error.what());
        }
    });
}

}  // namespace Html
