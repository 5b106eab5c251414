#pragma once

namespace Stratolance {
class ContentConfiguration;
}

namespace Stratolance::Local {

class ServerContent;

/// Checks the names in the server's content that refer to something else. If the code doesn't know an action or a type,
/// throws a std::runtime_error with the file and the line. If only other content is missing, such as an item or the
/// text of a quest, logs a warning: the server works, but players don't get everything. Also warns of rewards that
/// a feature can't give, of numbers, durations and addresses that are probably mistakes, and of entries that replace
/// others. Refuses ranks that aren't in the order of their experience.
void CheckNames(const ServerContent& content, const ContentConfiguration& files);

}  // namespace Stratolance::Local
