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

/// A style sheet, sorted by media and by what its rules are for. Rules outside of any media are under "all". Names of
/// media and keys are the same in upper and lower case.
class CssData {
public:
    /// One block may be under a media and under "all" at once: both then see what is merged into it.
    using BlockList = std::vector<std::shared_ptr<CssBlock>>;
    using MediaMap = Engine::OrderedMap<std::string, BlockList>;

    /// What the page's own values refer to.
    struct Root {
        Engine::OrderedMap<std::string, std::string> variables;
        /// The height of the page's font in pixels.
        double em = 44 / 3.0;
    };

    CssData();
    CssData(CssData&&) = default;
    CssData& operator=(CssData&&) = default;

    Root& RootValues() { return root; }
    const Root& RootValues() const { return root; }

    /// The adapter may be null, which leaves out named colours. Combined with the adapter's own default styles if so
    /// wanted.
    static CssData Parse(RAdapter* adapter, std::string_view stylesheet, RSize screen, bool combineWithDefault);

    const Engine::OrderedMap<std::string, MediaMap>& MediaBlocks() const { return mediaBlocks; }
    /// Whether that very media has the key.
    bool ContainsCssBlock(std::string_view key, std::string_view media = "all") const;
    /// The blocks of a media, or of "all" when the media has none for the key. Later ones go before earlier ones.
    const BlockList& GetCssBlock(std::string_view key, std::string_view media = "all") const;

    /// Merged into a block with the same selector if there is one. Returns how many blocks had to be looked at.
    size_t AddCssBlock(std::string_view media, std::shared_ptr<CssBlock> block);
    void Combine(const CssData& other);
    /// Shares no block with this one.
    CssData Clone() const;

private:
    Engine::OrderedMap<std::string, MediaMap> mediaBlocks;
    Root root;
};

}  // namespace Html
