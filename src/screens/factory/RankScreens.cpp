// How far the player has come.
#include "screens/ViewControllerFactory.h"
#include "screens/ranks/LeagueChangeViewController.h"
#include "screens/ranks/LeagueProgressionViewController.h"
#include "screens/ranks/RankUpViewController.h"
#include "screens/ranks/RanksViewController.h"

namespace Stratolance {

// Every call makes a new controller and gives it to the caller; the factory keeps no pointer to
// it, so two calls give two independent screens.
std::unique_ptr<RanksViewController> ViewControllerFactory::CreateRanksViewController() {
    return std::make_unique<RanksViewController>(Services());
}

// The only method here that doesn't pass Services(): RankUpViewController is built without
// arguments, so it has received nothing from the factory when the caller gets it.
std::unique_ptr<RankUpViewController> ViewControllerFactory::CreateRankUpViewController() {
    return std::make_unique<RankUpViewController>();
}

std::unique_ptr<LeagueChangeViewController> ViewControllerFactory::CreateLeagueChangeViewController() {
    return std::make_unique<LeagueChangeViewController>(Services());
}

std::unique_ptr<LeagueProgressionViewController> ViewControllerFactory::CreateLeagueProgressionViewController() {
    return std::make_unique<LeagueProgressionViewController>(Services());
}

}  // namespace Stratolance
