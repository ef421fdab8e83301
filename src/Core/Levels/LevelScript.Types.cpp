/*
 * Gives each plain box on a track its type, then adjusts the types to the layout rules. TypeBoxes
 * walks the list once and decides from what lies ahead, the piece just behind, the ground and the
 * types given before. FixTypes then searches by trial for changes that lower the TypeIssues score,
 * and ShareBlue turns forks into defense boxes as long as no fault count rises. They edit the same
 * list in place and run in that order, each starting from the types the last one left. Only names
 * change; no piece is added or removed.
 */
#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "Base/Numbers.h"
#include "Core/Levels/BoxLayoutGrammar.h"
#include "Core/Levels/BoxTyping.h"
#include "Core/Levels/LevelScript.h"
#include "Core/Levels/PieceLibrary.h"

namespace Tornik::Core
{
namespace
{
using namespace LevelScript;

constexpr std::string_view Plain = "ItemBox_8";
constexpr std::string_view Attack = "ItemBox_8A";
constexpr std::string_view Defense = "ItemBox_8D";
constexpr std::string_view Fork = "ItemBox_8F";
constexpr std::string_view ReversedFork = "ItemBox_8R";
constexpr std::string_view Mixed = "ItemBox_8M";

bool Flippable(std::string_view piece)
{
    return piece == Attack || piece == Defense;
}

int Count(const PieceList& pieces)
{
    return static_cast<int>(pieces.size());
}

std::vector<int> IndicesWhere(const PieceList& pieces, auto test)
{
    std::vector<int> indices;
    for (int i = 0; i < Count(pieces); ++i)
        if (test(pieces[i]))
            indices.push_back(i);
    return indices;
}

// The first piece after `from` that `test` accepts, within the lookahead; empty without one.
std::string_view FindAhead(const PieceList& pieces, int from, float lookahead, auto test)
{
    // Distance from the end of `from` to the start of the piece under test, so a piece counts if
    // it begins within the lookahead. With 60 and three pieces of 30 m, the third is still tested,
    // since it begins at exactly 60.
    float walked = 0;
    for (int i = from + 1; i < Count(pieces) && walked <= lookahead; ++i)
    {
        if (test(pieces[i]))
            return pieces[i];
        walked += PieceLibrary::LengthOf(pieces[i]);
    }
    return {};
}

std::string_view TypeOfFork(ForkMapping mapping, bool inMiddleFeast)
{
    const bool reversed = mapping == ForkMapping::Reversed || (mapping == ForkMapping::Context && inMiddleFeast);
    return reversed ? ReversedFork : Fork;
}

// Tries other types for the single boxes until the layout check finds no more fault in their rhythm. Types move
// nothing, so one profile answers for the ground throughout.
class TypeRepair
{
public:
    explicit TypeRepair(PieceList& pieces) : _pieces(pieces), _ground(Profile(pieces)), _score(Score()) {}

    // Pairs are tried only when no single change helps. Every applied change lowers the
    // whole-number score by at least one, and the pass limit bounds the work when the score starts
    // high.
    void Run()
    {
        constexpr int MaxPasses = 16;
        for (int pass = 0; pass < MaxPasses && _score >= 1; ++pass)
            if (!ImproveOne() && !ImprovePair())
                return;
    }

private:
    struct Change
    {
        int Index;
        std::string_view Type;
    };

    [[nodiscard]] int Score() const { return TypeIssues(BoxLayoutGrammar::Check(Profile(_pieces))); }

    // Undoes every trial and applies just the best one at the end. Improves lowers _score at each
    // success, so `best` ends as the lowest score found, the first among equals. Forks are not
    // flippable, so a box turned into a fork stays one.
    bool ImproveOne()
    {
        std::optional<Change> best;
        for (const int i : IndicesWhere(_pieces, Flippable))
        {
            const auto original = _pieces[i];
            for (const auto type : Alternatives(i))
            {
                _pieces[i] = type;
                if (Improves())
                    best = Change{i, type};
            }
            _pieces[i] = original;
        }
        if (best)
            _pieces[best->Index] = best->Type;
        return best.has_value();
    }

    // Two boxes near each other, changed together.
    bool ImprovePair()
    {
        constexpr std::size_t Window = 3;
        // Forks are skipped below but still use up places in the window: in attack, fork, fork,
        // fork, defense the outer two are four apart and are not paired.
        const auto boxes = IndicesWhere(_pieces, [](auto piece) { return IsBoxPiece(piece) && piece != Mixed; });
        std::optional<std::pair<Change, Change>> best;
        for (std::size_t a = 0; a < boxes.size(); ++a)
            for (std::size_t b = a + 1; b <= a + Window && b < boxes.size(); ++b)
            {
                const int i = boxes[a];
                const int j = boxes[b];
                const auto first = _pieces[i];
                const auto second = _pieces[j];
                if (!Flippable(first) || !Flippable(second))
                    continue;
                // Alternatives reads the current type to find the opposite one, so both boxes must
                // hold their original types when it is called. The restore below ensures that for
                // the next pass.
                for (const auto firstType : Alternatives(i))
                    for (const auto secondType : Alternatives(j))
                    {
                        _pieces[i] = firstType;
                        _pieces[j] = secondType;
                        if (Improves())
                            best = {{i, firstType}, {j, secondType}};
                        _pieces[i] = first;
                        _pieces[j] = second;
                    }
            }
        if (best)
        {
            _pieces[best->first.Index] = best->first.Type;
            _pieces[best->second.Index] = best->second.Type;
        }
        return best.has_value();
    }

    // A success also makes the trial's score the new mark to beat. The caller must then remember
    // the change and apply it, or _score no longer matches the list.
    bool Improves()
    {
        const int score = Score();
        if (score >= _score)
            return false;
        _score = score;
        return true;
    }

    // Fork comes first and so wins when both types reach the same score. The opposite type is
    // offered whatever the ground is like.
    [[nodiscard]] PieceList Alternatives(int index) const
    {
        PieceList types;
        if (!AfterGap(_pieces, index) && ForkFits(index))
            types.push_back(Fork);
        types.push_back(_pieces[index] == Attack ? Defense : Attack);
        return types;
    }

    [[nodiscard]] bool ForkFits(int index) const
    {
        const PieceList before(_pieces.begin(), _pieces.begin() + index);
        // The box centre is 4 m into its piece and the ground box SpotOffset before that: a piece
        // starting at 100 m is checked at 102.75 m.
        const float groundBox = PieceLibrary::TotalLength(before) + 4 - SpotOffset;
        return BoxLayoutGrammar::ChoiceIssue(_ground, groundBox).empty();
    }

    PieceList& _pieces;
    const TrackProfile _ground;
    int _score;
};

// What a change of types must not make worse.
struct LayoutFaults
{
    int Types;
    int Art;
    int Crowded;

    explicit LayoutFaults(const TrackProfile& track)
        : Types(TypeIssues(BoxLayoutGrammar::Check(track))),
          Art(static_cast<int>(BoxLayoutGrammar::ArtIssues(track).size())), Crowded(CrowdedStations(track))
    {
    }

    [[nodiscard]] bool WorseThan(const LayoutFaults& other) const
    {
        return Types > other.Types || Art > other.Art || Crowded > other.Crowded;
    }

private:
    static int CrowdedStations(const TrackProfile& track)
    {
        const auto spots = BoxLayoutGrammar::Spots(track);
        if (spots.empty())
            return 0;
        return static_cast<int>(std::count_if(
            spots.begin() + 1, spots.end(),
            [&](const auto& spot) { return spot.Free() && !BoxLayoutGrammar::ClearIssue(track, spot.X).empty(); }));
    }
};

// How many attack stations are too many for the defense stations there are.
int SurplusAttack(const TrackProfile& track)
{
    int attack = 0;
    int defense = 0;
    for (const auto& spot : BoxLayoutGrammar::Spots(track))
        if (!spot.Mixed)
        {
            attack += spot.Attack;
            defense += spot.Defense;
        }
    const float surplus = static_cast<float>(attack) - RedPerBlue * static_cast<float>(defense);
    // With 7 attack and 6 defense stations the surplus is 7 - 4.002 = 2.998, which gives 3. The
    // small subtraction keeps a float error just above a whole number from adding one more.
    return CeilToInt(static_cast<double>(surplus) - 0.0001);
}

// The forks that may become defense boxes: `wanted` of them spread evenly over the track first, then the others.
std::vector<int> ForksToShare(const PieceList& pieces, int wanted)
{
    const auto boxes = IndicesWhere(pieces, IsBoxPiece);
    const auto forks = IndicesWhere(pieces, [](auto piece) { return piece == Fork; });
    const int finalFork = forks.empty() ? -1 : forks.back();
    auto candidates = IndicesWhere(pieces, [](auto piece) { return piece == Fork || piece == ReversedFork; });
    std::erase_if(candidates, [&](int i) { return i == boxes.front() || i == finalFork; });

    const int count = static_cast<int>(candidates.size());
    std::vector<int> spread;
    std::vector<int> others;
    // A candidate joins the spread when the running share reaches a new whole number. With 5
    // candidates and 2 wanted the shares are 0, 0, 1, 1, 2, so the third and fifth come first.
    // Without candidates the loop does not run, so nothing is divided by zero.
    for (int k = 0; k < count; ++k)
        ((k + 1) * wanted / count > k * wanted / count ? spread : others).push_back(candidates[k]);
    spread.insert(spread.end(), others.begin(), others.end());
    return spread;
}
}

// Slides a window over centres from 35 to 65 percent of the track, 10 m at a time, and keeps the
// one with the most ground outside technical sections. The final zone is measured back from the
// end instead: on 1000 m it runs from 737 to 887.
LevelScript::FeastZones LevelScript::FeastZones::Of(const TrackProfile& track)
{
    constexpr int Samples = 75; // intervals of 2 m
    const auto technical = BoxLayoutGrammar::TechnicalSections(track);
    const double length = track.Length();
    const double middle = 0.5 * length;
    double best = middle;
    double bestScore = -1;
    for (int k = 0; 0.35 * length + 10 * k <= 0.65 * length; ++k)
    {
        const double center = 0.35 * length + 10 * k;
        int free = 0;
        // 76 points, 2 m apart, reach 75 m to either side. That is FeastSpan in total, so the two
        // constants must change together.
        for (int g = 0; g <= Samples; ++g)
            free += !BoxLayoutGrammar::InTechnical(technical, static_cast<float>(center - Samples + 2 * g));
        // One free point outweighs 200 m of distance from the middle, so on tracks under about
        // 1300 m the distance only breaks ties.
        if (const double score = 2 * free - 0.01 * std::abs(center - middle); score > bestScore)
        {
            best = center;
            bestScore = score;
        }
    }
    constexpr double Span = FeastSpan;
    constexpr double FinalEnd = FinalForkFromEnd + 4; // where the finale's first box piece begins
    return {static_cast<float>(best - Span / 2), static_cast<float>(best + Span / 2),
            static_cast<float>(length - FinalEnd - Span), static_cast<float>(length - FinalEnd)};
}

TrackProfile LevelScript::Profile(const PieceList& pieces)
{
    return TrackProfile::Build(PieceLibrary::Specs(pieces));
}

bool LevelScript::IsBoxPiece(std::string_view piece)
{
    return piece.starts_with("ItemBox");
}

bool LevelScript::HardAhead(const PieceList& pieces, int from, float lookahead, const BoxWorld& world)
{
    // The next station answers for what comes after it.
    return world.IsHardBeat(
        FindAhead(pieces, from, lookahead, [&](auto piece) { return world.IsHardBeat(piece) || IsBoxPiece(piece); }));
}

std::string_view LevelScript::NextBeat(const PieceList& pieces, int from, float lookahead)
{
    return FindAhead(pieces, from, lookahead, [](auto piece) { return !PieceLibrary::IsConnector(piece); });
}

bool LevelScript::AfterGap(const PieceList& pieces, int index)
{
    return index >= 1 && pieces[index - 1].starts_with("Gap_");
}

// Recognises messages by their opening words, so the prefixes must match what
// BoxLayoutGrammar::Check writes; other messages count nothing. One fault of the second group
// outweighs 99 of the first.
int LevelScript::TypeIssues(const std::vector<std::string>& layoutIssues)
{
    int issues = 0;
    for (const std::string_view text : layoutIssues)
    {
        if (text.starts_with("ust uste") || text.starts_with("saldiri arasi") || text.starts_with("savunma arasi"))
            ++issues;
        else if (text.starts_with("kuru bolge") || text.starts_with("yakin durak"))
            issues += 100;
    }
    return issues;
}

// Boxes that already carry a type keep it and leave lastAttack and lastDefense alone. The last two
// plain boxes get fixed types, so the finale must be on the list before this is called.
void LevelScript::TypeBoxes(PieceList& pieces, ForkMapping mapping, const BoxWorld& world)
{
    const auto plain = IndicesWhere(pieces, [](auto piece) { return piece == Plain; });
    if (plain.empty())
        return;
    const int last = plain.back();
    const int beforeLast = plain.size() > 1 ? plain[plain.size() - 2] : -1;
    const TrackProfile track = Profile(pieces);
    const FeastZones feast = FeastZones::Of(track);
    float lastAttack = 0;
    float lastDefense = 0;
    float start = 0;
    for (int i = 0; i < Count(pieces); ++i)
    {
        const float length = PieceLibrary::LengthOf(pieces[i]);
        const float center = start + length / 2;
        start += length;
        if (pieces[i] != Plain)
            continue;
        // The order of the tests is their priority: a hard beat ahead outranks an open beat or a
        // gap, and these outrank the ground's verdict on a choice.
        const auto type = [&]
        {
            if (i == last)
                return Mixed;
            if (i == beforeLast)
                return Fork;
            if (HardAhead(pieces, i, StripLookahead, world))
                return Defense;
            if (world.IsOpenBeat(NextBeat(pieces, i, StripLookahead)) || AfterGap(pieces, i))
                return Attack;
            // With the last attack at 300 m and the last defense at 240 m this gives defense. Both
            // start at 0, so a tie gives attack.
            if (!BoxLayoutGrammar::ChoiceIssue(track, center - SpotOffset).empty())
                return lastAttack <= lastDefense ? Attack : Defense; // whichever came longer ago
            return TypeOfFork(mapping, feast.InMiddle(center));
        }();
        pieces[i] = type;
        if (i == last || i == beforeLast)
            continue;
        if (type != Defense)
            lastAttack = center;
        if (type != Attack)
            lastDefense = center;
    }
}

void LevelScript::FixTypes(PieceList& pieces)
{
    TypeRepair(pieces).Run();
}

// Stops once `wanted` forks are changed, and ends with fewer if too many changes are refused.
void LevelScript::ShareBlue(PieceList& pieces)
{
    const TrackProfile track = Profile(pieces);
    int wanted = SurplusAttack(track);
    if (wanted < 1)
        return;
    LayoutFaults faults(track);
    for (const int i : ForksToShare(pieces, wanted))
    {
        const auto fork = std::exchange(pieces[i], Defense);
        const LayoutFaults changed(Profile(pieces));
        if (changed.WorseThan(faults))
        {
            pieces[i] = fork;
            continue;
        }
        // The accepted state becomes the new measure, so a later change cannot use up what this
        // one gained.
        faults = changed;
        if (--wanted == 0)
            return;
    }
}
}
