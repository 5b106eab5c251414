#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

namespace Detail {
struct CompiledExpression;
}

/// One match of an Expression in a text. Group 0 is the whole match. A group that matched nothing is an empty text.
class Match {
public:
    /// Byte offsets of the match in the searched text.
    size_t Begin() const { return begin; }
    size_t End() const { return begin + Text().size(); }
    const std::string& Text() const { return groups[0]; }
    std::string Group(int number) const;
    std::string Group(std::string_view name) const;

private:
    friend class Expression;
    std::shared_ptr<const Detail::CompiledExpression> expression;
    size_t begin = 0;
    std::vector<std::string> groups;
};

/// A regular expression with look-around, named groups and Unicode classes. A brace that doesn't enclose a repetition
/// count matches itself. An invalid expression matches nothing, and a search that takes longer than half a second is
/// stopped; both write a warning to the log. Threads may share an expression.
class Expression {
public:
    enum Options { None = 0, IgnoreCase = 1, DotMatchesLineEnds = 2, Multiline = 4 };

    explicit Expression(std::string_view pattern, int options = None);

    /// Returns why the pattern is invalid; empty if it is valid.
    const std::string& Error() const;

    /// Returns true if the text contains a match.
    bool Fits(std::string_view text) const { return Find(text).has_value(); }
    /// Returns the first match that begins at the given byte or later.
    std::optional<Match> Find(std::string_view text, size_t from = 0) const;
    std::vector<Match> FindAll(std::string_view text) const;
    /// Replaces every match. "$1" and "${name}" in the replacement stand for the text of groups.
    std::string Replace(std::string_view text, std::string_view with) const;
    std::string Replace(std::string_view text, const std::function<std::string(const Match&)>& with) const;

private:
    template <class Visit>
    void Search(std::string_view text, size_t from, Visit visit) const;

    std::shared_ptr<const Detail::CompiledExpression> compiled;
};

}  // namespace Engine
