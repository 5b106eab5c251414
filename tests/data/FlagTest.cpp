/*
 * Checks that Initialize indexes flags by country code, where the first of two duplicates wins and
 * case is ignored, and that an unknown code yields the default entry.
 */
#include <gtest/gtest.h>

#include "data/Support.h"
#include "data/social/FlagCollection.h"

using namespace Stratolance;

using FlagTest = DataTest;

TEST_F(FlagTest, FindsFlagsByCountry) {
    auto flags = Engine::FromJson<FlagCollection>(R"({"flags": [
        {"countryCode": "br", "countryName": "Brazil", "continent": "LatinAmericaAndTheCaribbean"},
        {"countryCode": "br", "countryName": "Another"},
        {"countryCode": "default", "countryName": "Earth"}]})");
    flags.Initialize();
    EXPECT_EQ(Errors(), std::vector<std::string>{"[FlagCollection] Duplicate country code: br"});
    EXPECT_EQ(flags.GetByCountryCode("BR").CountryName(), "Brazil");
    EXPECT_EQ(flags.GetByCountryCode("xx").CountryCode(), "default");
    EXPECT_EQ(flags.OfContinent(Continent::LatinAmericaAndTheCaribbean).size(), 1u);
    std::set<const FlagData*> drawn;
    // Draws from the whole list, including the duplicate that a lookup by code can't reach. A
    // hundred draws make it practically certain that all three turn up.
    for (int i = 0; i < 100; ++i) drawn.insert(&flags.GetDefaultFlag());
    EXPECT_EQ(drawn.size(), 3u);
    EXPECT_EQ(FlagCollection().GetByCountryCode("br").CountryCode(), "");
}
