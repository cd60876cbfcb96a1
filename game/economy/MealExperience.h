#pragma once

#include <string>

// How a resident found a meal.
namespace Vantreth
{
struct MealExperience
{
    std::string Name;
    // 0..4.
    int Quality = 1;
    bool IsFavorite = false;
    bool IsCommunal = false;
    float FullnessBonus = 0;
    float HappinessChange = 0;
    float ComfortChange = 0;
    float SocialChange = 0;

    const char* QualityName() const
    {
        constexpr const char* Names[] = {"Plain", "Simple", "Prepared", "Comforting", "Festive"};
        return Names[Quality >= 0 && Quality <= 4 ? Quality : 1];
    }
};
}
