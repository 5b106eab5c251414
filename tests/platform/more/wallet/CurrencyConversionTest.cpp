/*
 * Checks that prices are rounded up and that no unusable rate makes anything free.
 * GetPriceForAmount takes the currency to pay, the currency to get and the amount to get; it
 * returns the price, or nothing if there is no rate. A rate given for one direction also works the
 * other way round.
 */
#include "platform/more/wallet/CurrencyConversion.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

using namespace Harrowen::Platform;

TEST(CurrencyConversion, RoundsPricesUp) {
    const CurrencyConversionChart chart({{"gems", "coins", 100}, {"keys", "coins", 10}, {"stars", "stars", 2}});
    // At 100 coins per gem, 250 coins are worth 2.5 gems and cost 3.
    EXPECT_EQ(chart.GetPriceForAmount("gems", "coins", 250), 3);
    EXPECT_EQ(chart.GetPriceForAmount("gems", "coins", 200), 2);
    EXPECT_EQ(chart.GetPriceForAmount("coins", "gems", 3), 301);
    EXPECT_EQ(chart.GetPriceForAmount("coins", "keys", 7), 70);
    // Ten times this amount doesn't fit into 64 bits, so the price stops at the largest value.
    EXPECT_EQ(chart.GetPriceForAmount("coins", "keys", INT64_MAX), INT64_MAX);
    // Both have a rate with coins, but rates are not chained.
    EXPECT_FALSE(chart.GetPriceForAmount("gems", "keys", 1));
    EXPECT_FALSE(chart.GetPriceForAmount("Gems", "coins", 1));
    // A rate from a currency to itself is ignored, though the currency remains known.
    EXPECT_FALSE(chart.GetPriceForAmount("stars", "stars", 1));
    EXPECT_TRUE(chart.Rates().at("stars").empty());
}

TEST(CurrencyConversion, DoesNotRoundUpExactMultiples) {
    // Each number of coins is worth whole gems, such as 10 * 0.7 = 7. A float can't hold 0.7
    // exactly, and that tiny error must not add a gem.
    for (const auto& [ratio, coins] : {std::pair(0.1f, 10), {0.2f, 5}, {0.05f, 20}, {0.7f, 10}}) {
        const CurrencyConversionChart chart({{"coins", "gems", ratio}});
        for (const int times : {1, 3, 1000}) {
            EXPECT_EQ(chart.GetPriceForAmount("gems", "coins", coins * times), std::lround(coins * ratio) * times)
                << ratio;
        }
        EXPECT_EQ(chart.GetPriceForAmount("gems", "coins", 0), 0);
    }
}

TEST(CurrencyConversion, IsNeverFree) {
    // 1e-40 is positive, but its reciprocal is too large for a float. Such a rate is refused in
    // both directions.
    for (const float ratio : {0.f, -2.f, 1e-40f, std::numeric_limits<float>::infinity()}) {
        const CurrencyConversionChart chart({{"gems", "coins", ratio}});
        EXPECT_FALSE(chart.GetPriceForAmount("gems", "coins", 5)) << ratio;
        EXPECT_FALSE(chart.GetPriceForAmount("coins", "gems", 5)) << ratio;
    }
}

TEST(CurrencyConversion, ConvertingBackAndForthBringsNoProfit) {
    std::mt19937 random(7);
    std::uniform_real_distribution<double> exponent(-4, 4), digits(0, 11);
    for (int i = 0; i < 1000; ++i) {
        // Odd rounds use fractions between 0.0001 and 10000, even ones whole ratios from 1 to 49.
        const auto ratio = i % 2 ? float(std::pow(10, exponent(random))) : float(1 + i % 50);
        const CurrencyConversionChart chart({{"gems", "coins", ratio}});
        const auto amount = int64_t(std::pow(10, digits(random)));
        for (const auto& [from, to] : {std::pair("gems", "coins"), std::pair("coins", "gems")}) {
            const int64_t paid = *chart.GetPriceForAmount(from, to, amount);
            // Getting back one more than was paid must cost more than the amount bought. At 100
            // coins per gem, 250 coins cost 3 gems, and 4 gems cost more than 250 coins.
            EXPECT_GT(*chart.GetPriceForAmount(to, from, paid + 1), amount) << ratio << " " << from << " " << amount;
        }
    }
}
