#pragma once

#include <istream>
#include <string>

namespace Stratolance {

/// Describes a file that TessalProfilingStreamer wrote: how long frames took while each marker was active, and whether
/// the slowest ones spent their time on updating, drawing, waiting or something else. Throws std::runtime_error if the
/// file has another format. If it ends in the middle of a frame, the frames before are used.
std::string ReportProfile(std::istream& readings);

}  // namespace Stratolance
