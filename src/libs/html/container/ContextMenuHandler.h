#pragma once

#include <functional>
#include <memory>

#include "libs/html/adapters/RControl.h"

namespace Html {

class CssBox;
class CssRect;
class CssRectImage;
class HtmlContainerInt;
class SelectionHandler;
struct MenuTexts;

/// Shows the context menu for the link, image or text under the mouse.
class ContextMenuHandler {
public:
    ContextMenuHandler(SelectionHandler& selectionHandler, HtmlContainerInt& container);
    ~ContextMenuHandler();

    /// Pass the word and the link under the mouse. Either may be null.
    void ShowContextMenu(RControl& parent, const CssRect* word, const CssBox* link);

private:
    void AddLinkItems(const CssBox& link, const MenuTexts& texts);
    void AddImageItems(const CssRectImage& word, const MenuTexts& texts);
    void AddItem(const char* text, bool enabled, const char* failure, std::function<void()> action);
    /// Adds an item that copies the complete address to which a link or a picture refers.
    void CopyAddress(const char* text, const std::string& written, const char* failure);

    SelectionHandler& selectionHandler;
    HtmlContainerInt& container;
    std::unique_ptr<RContextMenu> contextMenu;
};

}  // namespace Html
