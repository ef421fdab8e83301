#include "Core/Net/SkillRating.h"

#include <algorithm>
#include <cmath>

#include "Base/Errors.h"
#include "Base/Numbers.h"

namespace Tornik::Core::Net::SkillRating
{
Skill Sanitize(Skill skill)
{
    return std::isfinite(skill.Mu) && std::isfinite(skill.Sigma) && skill.Sigma > 0 ? skill : Initial;
}

double WinProbability(Skill a, Skill b)
{
    a = Sanitize(a);
    b = Sanitize(b);
    const double c = std::sqrt(a.Sigma * a.Sigma + b.Sigma * b.Sigma + 2 * Beta * Beta);
    return 1 / (1 + std::exp((b.Mu - a.Mu) / c));
}

std::vector<Skill> Update(std::span<const Skill> players, std::span<const std::int32_t> ranks)
{
    if (players.size() != ranks.size())
        throw ArgumentError("players ve ranks ayni uzunlukta olmali", "ranks");
    const std::size_t n = players.size();
    std::vector<Skill> result(players.begin(), players.end());
    std::ranges::transform(result, result.begin(), Sanitize);
    if (n < 2)
        return result;

    std::vector<double> variance(n);
    double total = 0;
    for (std::size_t i = 0; i < n; ++i)
    {
        variance[i] = result[i].Sigma * result[i].Sigma + Tau * Tau;
        total += variance[i] + Beta * Beta;
    }
    const double c = std::sqrt(total);

    std::vector<double> strength(n);
    for (std::size_t i = 0; i < n; ++i)
        strength[i] = std::exp(result[i].Mu / c);

    // Of each player: the strength of everyone who finished there or behind, and how many share the rank.
    std::vector<double> behind(n, 0.0);
    std::vector<double> tied(n, 0.0);
    for (std::size_t q = 0; q < n; ++q)
        for (std::size_t k = 0; k < n; ++k)
        {
            behind[q] += ranks[k] >= ranks[q] ? strength[k] : 0;
            tied[q] += ranks[k] == ranks[q] ? 1 : 0;
        }

    for (std::size_t i = 0; i < n; ++i)
    {
        double omega = 0;
        double delta = 0;
        for (std::size_t q = 0; q < n; ++q)
        {
            if (ranks[q] > ranks[i])
                continue;
            const double p = strength[i] / behind[q];
            omega += (q == i ? 1 - p : -p) / tied[q];
            delta += p * (1 - p) / tied[q];
        }
        const double gamma = std::sqrt(variance[i]) / c;
        result[i].Mu += variance[i] / c * omega;
        result[i].Sigma = std::sqrt(variance[i] * std::max(1 - variance[i] / (c * c) * delta * gamma, Kappa));
    }
    return result;
}

std::int32_t EncodeMu(double mu)
{
    return std::isfinite(mu) ? std::clamp(RoundHalfEvenToInt((mu + 50) * 100), 1, 65535) : 0;
}

std::int32_t EncodeSigma(double sigma)
{
    return std::isfinite(sigma) && sigma > 0 ? std::clamp(RoundHalfEvenToInt(sigma * 1000), 1, 65535) : 0;
}

Skill Decode(std::int32_t muCode, std::int32_t sigmaCode)
{
    return muCode > 0 && sigmaCode > 0 ? Sanitize({muCode / 100.0 - 50, sigmaCode / 1000.0}) : Initial;
}
}
