#pragma once

#include <istream>
#include <string>

namespace Stratolance {

/// Explains what TessalProfilingStreamer wrote: how long frames took during each marker, and for the slowest ones
/// whether the time went into updating, drawing, the rest or waiting. Throws std::runtime_error when it is no such
/// file; one that ends in the middle of a frame is read as far as it goes.
std::string ReportProfile(std::istream& readings);

}  // namespace Stratolance
