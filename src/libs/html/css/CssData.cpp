/*
 * Files the blocks of a style sheet by media type and selector, and looks them up for the cascade.
 * AddCssBlock keeps at most one block per full selector in a list as it merges, and its insertion
 * order is what GetCssBlock promises. Names are put in lower case on the way in and for lookups.
 */
#include "libs/html/css/CssData.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "libs/html/parsing/CssParser.h"

namespace Html {

CssData::CssData() {
    // GetCssBlock relies on this entry, even if the sheet has no rules.
    mediaBlocks["all"];
}

CssData CssData::Parse(RAdapter* adapter, std::string_view stylesheet, RSize screen, bool combineWithDefault) {
    return CssParser(adapter, screen).ParseStyleSheet(stylesheet, combineWithDefault);
}

bool CssData::ContainsCssBlock(std::string_view key, std::string_view media) const {
    const MediaMap* blocks = mediaBlocks.Find(Engine::ToLower(media));
    return blocks && blocks->contains(Engine::ToLower(key));
}

const CssData::BlockList& CssData::GetCssBlock(std::string_view key, std::string_view media) const {
    // Static, because the function returns a reference.
    static const BlockList None;
    std::string lowerKey = Engine::ToLower(key);
    const MediaMap* blocks = mediaBlocks.Find(Engine::ToLower(media));
    const BlockList* found = blocks ? blocks->Find(lowerKey) : nullptr;
    if (!found && media != "all") found = mediaBlocks.at(std::string_view("all")).Find(lowerKey);
    return found ? *found : None;
}

size_t CssData::AddCssBlock(std::string_view media, std::shared_ptr<CssBlock> block) {
    BlockList& blocks = mediaBlocks[Engine::ToLower(media)][Engine::ToLower(block->Class())];
    auto same = std::find_if(blocks.begin(), blocks.end(), [&](auto& other) { return other->EqualsSelector(*block); });
    // The match itself counts: a match in third place gives 3.
    size_t looked = size_t(same - blocks.begin()) + 1;
    if (same != blocks.end()) {
        if (*same != block) (*same)->Merge(*block);
    } else {
        // Adding p, then div p, then p:hover gives the order p:hover, p, div p.
        blocks.insert(block->Selectors().empty() ? blocks.begin() : blocks.end(), std::move(block));
    }
    return looked;
}

void CssData::Combine(const CssData& other) {
    for (const auto& [media, keys] : other.mediaBlocks) {
        for (const auto& [key, blocks] : keys) {
            // The pointer itself is added, so both objects may share the block, and a later merge
            // shows in both. Use Clone first to prevent that.
            for (const auto& block : blocks) AddCssBlock(media, block);
        }
    }
}

CssData CssData::Clone() const {
    CssData copy;
    copy.root = root;
    for (const auto& [media, keys] : mediaBlocks) {
        MediaMap& copiedKeys = copy.mediaBlocks[media];
        for (const auto& [key, blocks] : keys) {
            BlockList& copied = copiedKeys[key];
            // Appending keeps the order of the list. AddCssBlock would reverse the blocks without
            // ancestors.
            for (const auto& block : blocks) copied.push_back(std::make_shared<CssBlock>(*block));
        }
    }
    return copy;
}

}  // namespace Html
