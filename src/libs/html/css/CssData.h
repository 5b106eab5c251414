#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "libs/html/css/CssBlock.h"
#include "libs/html/values/Geometry.h"

namespace Html {

class RAdapter;

/// The rules of a style sheet, grouped by media type and selector. Rules that apply to all media are under "all". Media
/// types and selectors aren't case-sensitive.
class CssData {
public:
    /// The same block can be listed under its media type and under "all". Merging into it changes both lists.
    using BlockList = std::vector<std::shared_ptr<CssBlock>>;
    using MediaMap = Engine::OrderedMap<std::string, BlockList>;

    /// Values of the page's root element, which other rules can use.
    struct Root {
        Engine::OrderedMap<std::string, std::string> variables;
        /// Font size of the root element in pixels, for the unit rem.
        double em = 44 / 3.0;
    };

    CssData();
    CssData(CssData&&) = default;
    CssData& operator=(CssData&&) = default;

    Root& RootValues() { return root; }
    const Root& RootValues() const { return root; }

    /// If adapter is null, colour names aren't recognized. If combineWithDefault is set, the rules are added to the
    /// adapter's default styles.
    static CssData Parse(RAdapter* adapter, std::string_view stylesheet, RSize screen, bool combineWithDefault);

    const Engine::OrderedMap<std::string, MediaMap>& MediaBlocks() const { return mediaBlocks; }
    /// Checks only this media type, not "all".
    bool ContainsCssBlock(std::string_view key, std::string_view media = "all") const;
    /// Returns the blocks for a selector, or those of "all" if the media type has none. Blocks without conditions for
    /// ancestors are first, and among these the latest is first.
    const BlockList& GetCssBlock(std::string_view key, std::string_view media = "all") const;

    /// Merges the block into an existing one with the same selector, or adds it. Returns the number of blocks that were
    /// compared, for WorkLimit.
    size_t AddCssBlock(std::string_view media, std::shared_ptr<CssBlock> block);
    void Combine(const CssData& other);
    /// Returns a copy that shares no blocks with this object.
    CssData Clone() const;

private:
    Engine::OrderedMap<std::string, MediaMap> mediaBlocks;
    Root root;
};

}  // namespace Html
