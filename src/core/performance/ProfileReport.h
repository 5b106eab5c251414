#pragma once

#include <istream>
#include <string>

namespace Stratolance {

/// Describes a file that TessalProfilingStreamer wrote: how long frames took while each marker was active, and whether
/// the slowest ones spent their time on updating, drawing, waiting or something else. Throws std::runtime_error if the
/// file has another format. An incomplete frame at the end of the file is ignored.
std::string ReportProfile(std::istream& readings);

}  // namespace Stratolance
