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

/// One place where an Expression fits. Group 0 is the whole match; a group that took no part is empty.
class Match {
public:
    /// In bytes.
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

/// A regular expression with look-around, named groups and Unicode classes. Braces that enclose no repetition count
/// stand for themselves. One that is not valid, or takes longer than half a second, fits nothing and says so in the
/// log. May be shared by threads.
class Expression {
public:
    enum Options { None = 0, IgnoreCase = 1, DotMatchesLineEnds = 2, Multiline = 4 };

    explicit Expression(std::string_view pattern, int options = None);

    /// Why the pattern is not valid; empty when it is.
    const std::string& Error() const;

    bool Fits(std::string_view text) const { return Find(text).has_value(); }
    /// The first match at or after the given byte.
    std::optional<Match> Find(std::string_view text, size_t from = 0) const;
    std::vector<Match> FindAll(std::string_view text) const;
    /// Every match; "$1" and "${name}" stand for groups.
    std::string Replace(std::string_view text, std::string_view with) const;
    std::string Replace(std::string_view text, const std::function<std::string(const Match&)>& with) const;

private:
    template <class Visit>
    void Search(std::string_view text, size_t from, Visit visit) const;

    std::shared_ptr<const Detail::CompiledExpression> compiled;
};

}  // namespace Engine
