#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace Tornik::Core::Net
{
// What is believed of a player's skill: a mean and how unsure it is.
struct Skill
{
    double Mu = 25.0;
    double Sigma = 25.0 / 3.0;

    bool operator==(const Skill&) const = default;
};

// A Bayesian estimate updated from each race's whole ranking (Plackett-Luce, approximated after Weng and Lin), with a
// little uncertainty added before every race so that an estimate never freezes.
namespace SkillRating
{
constexpr double Mu0 = 25.0;
constexpr double Sigma0 = 25.0 / 3.0;
constexpr double Beta = 25.0 / 6.0;
constexpr double Tau = 25.0 / 300.0;
constexpr double Kappa = 0.0001;
constexpr Skill Initial = {Mu0, Sigma0};

[[nodiscard]] Skill Sanitize(Skill skill); // what can't be a skill is the initial one
[[nodiscard]] double WinProbability(Skill a, Skill b);
// Ranks count from 1, lower is better, equal ones are ties. Lists of different length are an argument error.
[[nodiscard]] std::vector<Skill> Update(std::span<const Skill> players, std::span<const std::int32_t> ranks);

// 16-bit codes of the race start; 0 stands for unknown.
[[nodiscard]] std::int32_t EncodeMu(double mu);
[[nodiscard]] std::int32_t EncodeSigma(double sigma);
[[nodiscard]] Skill Decode(std::int32_t muCode, std::int32_t sigmaCode);
}
}
