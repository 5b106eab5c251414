#include "engine/base/Expression.h"

#include <algorithm>
#include <chrono>

#include <unicode/regex.h>
#include <unicode/utext.h>

#include "engine/base/Log.h"

namespace Engine {
namespace Detail {
struct CompiledExpression {
    std::string source;
    std::unique_ptr<icu::RegexPattern> pattern;
    std::string error;
};
}  // namespace Detail

namespace {

struct CloseText {
    void operator()(UText* text) const { utext_close(text); }
};
using TextOf = std::unique_ptr<UText, CloseText>;

/// Returns the length of a repetition count such as "{2,5}" at the start of the pattern; 0 if there is none.
size_t RepetitionLength(std::string_view pattern) {
    size_t i = 1;
    auto digits = [&] {
        size_t begin = i;
        while (i < pattern.size() && pattern[i] >= '0' && pattern[i] <= '9') ++i;
        return i > begin;
    };
    if (!digits()) return 0;
    if (i < pattern.size() && pattern[i] == ',') {
        ++i;
        digits();
    }
    return i < pattern.size() && pattern[i] == '}' ? i + 1 : 0;
}

/// Adds the backslashes that ICU needs before literal braces, and before literal brackets in a set.
std::string EscapeLiterals(std::string_view pattern) {
    std::string result;
    bool inSet = false;
    size_t setBegin = 0;
    for (size_t i = 0; i < pattern.size(); ++i) {
        char c = pattern[i];
        size_t length = 1;
        if (c == '\\') {
            length = 2;
            bool named = i + 2 < pattern.size() && std::string_view("pPxN").find(pattern[i + 1]) != pattern.npos &&
                         pattern[i + 2] == '{';
            if (named) length = std::min(pattern.find('}', i), pattern.size()) + 1 - i;
        } else if (inSet) {
            if (c == ']' && i > setBegin) {
                inSet = false;
            } else if (c == '[' || c == ']' || c == '{' || c == '}') {
                result += '\\';
            }
        } else if (c == '[') {
            inSet = true;
            setBegin = i + (pattern.substr(i + 1).starts_with('^') ? 2 : 1);
        } else if (c == '{') {
            size_t repetition = RepetitionLength(pattern.substr(i));
            if (repetition) {
                length = repetition;
            } else {
                result += '\\';
            }
        } else if (c == '}') {
            result += '\\';
        }
        result += pattern.substr(i, length);
        i += length - 1;
    }
    return result;
}

struct Deadline {
    std::chrono::steady_clock::time_point at = std::chrono::steady_clock::now() + std::chrono::milliseconds(500);

    static UBool Continue(const void* deadline, int32_t) {
        return std::chrono::steady_clock::now() < static_cast<const Deadline*>(deadline)->at;
    }
};

}  // namespace

Expression::Expression(std::string_view pattern, int options) {
    auto made = std::make_shared<Detail::CompiledExpression>();
    made->source = pattern;
    uint32_t flags = (options & IgnoreCase ? UREGEX_CASE_INSENSITIVE : 0) |
                     (options & DotMatchesLineEnds ? UREGEX_DOTALL : 0) | (options & Multiline ? UREGEX_MULTILINE : 0);
    UErrorCode status = U_ZERO_ERROR;
    UParseError place{};
    made->pattern.reset(
        icu::RegexPattern::compile(icu::UnicodeString::fromUTF8(EscapeLiterals(pattern)), flags, place, status));
    if (U_FAILURE(status)) {
        made->pattern.reset();
        made->error = std::string(u_errorName(status)) + " in " + made->source;
        Log(LogLevel::Warning, "Invalid regular expression: " + made->error);
    }
    compiled = std::move(made);
}

const std::string& Expression::Error() const {
    return compiled->error;
}

/// Calls visit with each match until it returns false.
template <class Visit>
void Expression::Search(std::string_view text, size_t from, Visit visit) const {
    if (!compiled->pattern || from > text.size()) return;
    UErrorCode status = U_ZERO_ERROR;
    TextOf input(utext_openUTF8(nullptr, text.data() ? text.data() : "", int64_t(text.size()), &status));
    std::unique_ptr<icu::RegexMatcher> matcher(compiled->pattern->matcher(status));
    if (U_FAILURE(status)) return;
    Deadline deadline;
    matcher->setMatchCallback(Deadline::Continue, &deadline, status);
    matcher->reset(input.get());
    bool found = matcher->find(int64_t(from), status);
    while (found && U_SUCCESS(status)) {
        Match match;
        match.expression = compiled;
        match.begin = size_t(matcher->start64(status));
        for (int i = 0; i <= matcher->groupCount(); ++i) {
            int64_t begin = matcher->start64(i, status), end = matcher->end64(i, status);
            match.groups.emplace_back(begin < 0 ? std::string_view() : text.substr(size_t(begin), size_t(end - begin)));
        }
        if (!visit(std::move(match))) return;
        found = matcher->find(status);
    }
    if (U_FAILURE(status)) {
        Log(LogLevel::Warning,
            "Gave up searching for the regular expression " + compiled->source + ": " + u_errorName(status));
    }
}

std::optional<Match> Expression::Find(std::string_view text, size_t from) const {
    std::optional<Match> first;
    Search(text, from, [&](Match match) {
        first = std::move(match);
        return false;
    });
    return first;
}

std::vector<Match> Expression::FindAll(std::string_view text) const {
    std::vector<Match> all;
    Search(text, 0, [&](Match match) {
        all.push_back(std::move(match));
        return true;
    });
    return all;
}

std::string Expression::Replace(std::string_view text, const std::function<std::string(const Match&)>& with) const {
    std::string result;
    size_t copied = 0;
    for (const Match& match : FindAll(text)) {
        result += text.substr(copied, match.Begin() - copied);
        result += with(match);
        copied = match.End();
    }
    return result += text.substr(copied);
}

std::string Expression::Replace(std::string_view text, std::string_view with) const {
    return Replace(text, [&](const Match& match) {
        std::string result;
        for (size_t i = 0; i < with.size(); ++i) {
            std::string_view rest = with.substr(i);
            size_t end = rest.find('}');
            if (rest.starts_with("${") && end != rest.npos) {
                result += match.Group(rest.substr(2, end - 2));
                i += end;
            } else if (rest.size() > 1 && rest[0] == '$' && rest[1] >= '0' && rest[1] <= '9') {
                result += match.Group(rest[1] - '0');
                ++i;
            } else {
                result += rest[0];
            }
        }
        return result;
    });
}

std::string Match::Group(int number) const {
    return number >= 0 && size_t(number) < groups.size() ? groups[size_t(number)] : std::string();
}

std::string Match::Group(std::string_view name) const {
    UErrorCode status = U_ZERO_ERROR;
    int number = expression->pattern->groupNumberFromName(name.data(), int32_t(name.size()), status);
    return U_SUCCESS(status) ? Group(number) : std::string();
}

}  // namespace Engine
