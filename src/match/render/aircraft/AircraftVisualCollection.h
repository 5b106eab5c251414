#pragma once

#include <map>
#include <memory>

#include "match/jets/model/AircraftVisual.h"

namespace Stratolance::Match {

/// Creates the visible aircraft of matches. Lives as long as the application.
class AircraftVisualCollection : public IAircraftVisualCollection {
public:
    AircraftVisualCollection();
    ~AircraftVisualCollection() override;
    const IAircraftVisual& GetAircraftVisual(std::string_view id) const override;

private:
    class AircraftVisual;
    mutable std::map<std::string, std::unique_ptr<AircraftVisual>, std::less<>> visuals;
};

}  // namespace Stratolance::Match
