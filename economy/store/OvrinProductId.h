/*
 * Gives each product of the catalogue a fixed number in a 32-bit integer. The catalogue finds
 * products by this id, saved offers hold it, and a purchase that was begun carries it in its
 * transaction. These records can outlive a run, so an id that has been in use must go on meaning
 * the same product.
 */
#pragma once

#include <boost/describe/enum.hpp>

#include <cstdint>

namespace Vorsk::Shared
{

// The products of the catalogue.
enum class OvrinProductId : std::int32_t
{
    // Also what OvrinProductId{} yields, so a record without a product holds it. The offer
    // managers test for it, and the first step of a ladder comes after it.
    None = 0,
    CoinPackage1 = 1,
    CoinPackage2 = 2,
    CoinPackage3 = 3,
    CoinPackage4 = 4,
    CoinPackage5 = 5,
    CoinPackage6 = 6,
    ExtraSmallBundle = 500,
    SmallBundle = 501,
    MediumBundle = 502,
    LargeBundle = 503,
    ExtraLargeBundle = 504,
    // The numbers don't follow the sizes in the names: this one comes after ExtraLargeBundle,
    // which is 504.
    ExtraExtraSmallBundle = 505,
    ConversionOffer1Step1 = 1000,
    ConversionOffer1Step2 = 1001,
    ConversionOffer1Step3 = 1002,
    ConversionOffer2Step1 = 1003,
    ConversionOffer2Step2 = 1004,
    ConversionOffer2Step3 = 1005,
    // Step n is 1999 + n: step 12 is 2011 and step 30 is 2029.
    OfferSnakeStep1 = 2000,
    OfferSnakeStep2 = 2001,
    OfferSnakeStep3 = 2002,
    OfferSnakeStep4 = 2003,
    OfferSnakeStep5 = 2004,
    OfferSnakeStep6 = 2005,
    OfferSnakeStep7 = 2006,
    OfferSnakeStep8 = 2007,
    OfferSnakeStep9 = 2008,
    OfferSnakeStep10 = 2009,
    OfferSnakeStep11 = 2010,
    OfferSnakeStep12 = 2011,
    OfferSnakeStep13 = 2012,
    OfferSnakeStep14 = 2013,
    OfferSnakeStep15 = 2014,
    OfferSnakeStep16 = 2015,
    OfferSnakeStep17 = 2016,
    OfferSnakeStep18 = 2017,
    OfferSnakeStep19 = 2018,
    OfferSnakeStep20 = 2019,
    OfferSnakeStep21 = 2020,
    OfferSnakeStep22 = 2021,
    OfferSnakeStep23 = 2022,
    OfferSnakeStep24 = 2023,
    OfferSnakeStep25 = 2024,
    OfferSnakeStep26 = 2025,
    OfferSnakeStep27 = 2026,
    OfferSnakeStep28 = 2027,
    OfferSnakeStep29 = 2028,
    OfferSnakeStep30 = 2029,
    SocialGiftBffPackage1 = 3000,
    RescueBundle1 = 3010
};
// Boost.Describe knows just the enumerators named here. One left out still compiles, but is
// missing wherever the described list is read.
BOOST_DESCRIBE_ENUM(OvrinProductId, None, CoinPackage1, CoinPackage2, CoinPackage3, CoinPackage4,
                    CoinPackage5, CoinPackage6, ExtraSmallBundle, SmallBundle, MediumBundle, LargeBundle,
                    ExtraLargeBundle, ExtraExtraSmallBundle, ConversionOffer1Step1, ConversionOffer1Step2,
                    ConversionOffer1Step3, ConversionOffer2Step1, ConversionOffer2Step2,
                    ConversionOffer2Step3, OfferSnakeStep1, OfferSnakeStep2, OfferSnakeStep3, OfferSnakeStep4,
                    OfferSnakeStep5, OfferSnakeStep6, OfferSnakeStep7, OfferSnakeStep8, OfferSnakeStep9,
                    OfferSnakeStep10, OfferSnakeStep11, OfferSnakeStep12, OfferSnakeStep13, OfferSnakeStep14,
                    OfferSnakeStep15, OfferSnakeStep16, OfferSnakeStep17, OfferSnakeStep18, OfferSnakeStep19,
                    OfferSnakeStep20, OfferSnakeStep21, OfferSnakeStep22, OfferSnakeStep23, OfferSnakeStep24,
                    OfferSnakeStep25, OfferSnakeStep26, OfferSnakeStep27, OfferSnakeStep28, OfferSnakeStep29,
                    OfferSnakeStep30, SocialGiftBffPackage1, RescueBundle1)

} // namespace Vorsk::Shared
