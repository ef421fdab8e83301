#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "Core/Clan/ClanFlag.h"
#include "Core/Clan/ClanView.h"
#include "Services/Backend/IClanService.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/Settings/SettingsControls.h"

namespace Tornik::UI
{
class ClanFlagView;

// Where a clan's flag is put together from its parts. Every part shows what the flag would become with it.
class ClanFlagSheet final : public MenuSheet
{
public:
    using ClanFlag = Core::Clan::ClanFlag;

    explicit ClanFlagSheet(MenuContext& context);
    ~ClanFlagSheet() override;

    // For a clan that is being founded: `chosen` gets the code of a flag that nobody else has.
    void OpenCreate(std::function<void(const std::string& code)> chosen);
    void OpenEdit(const Core::Clan::ClanCard& clan);
    [[nodiscard]] bool HidesChrome() const override { return true; }

    enum class Part : std::uint8_t
    {
        Shape,
        Pattern,
        Color, // of the ground, the pattern or the emblem
        Emblem,
        Frame,
        Top,
        Decor // won from chests
    };
    [[nodiscard]] static ClanFlag With(ClanFlag flag, Part part, std::int32_t value, std::int32_t colorSlot);

private:
    enum class Note : std::uint8_t
    {
        Hint,
        Same,
        Contrast,
        Blacklist,
        Similar,
        Taken,
        Wait,
        Role,
        Locked,
        EmblemLocked,
        DecorLocked,
        Network,
        Saved,
        Busy
    };
    struct Tile
    {
        Ui::Button* Button;
        ClanFlagView* Art; // none on a colour
        Ui::Element* Check;
        Part Is;
        std::int32_t Value;
        bool IsLocked;
    };
    using IClanService = Services::Backend::IClanService;

    void Begin(const ClanFlag& flag, const Core::Clan::ClanCard* clan);

    // ---- The parts: ClanFlagSheet.Parts.cpp
    void PickTab(std::int32_t tab);
    void BuildTiles();
    void AddTiles(Part part, std::size_t count);
    void AddTile(Part part, std::int32_t value);
    void AddCaption(std::string_view text);
    void Tap(const Tile& tile);
    [[nodiscard]] bool IsLocked(Part part, std::int32_t value) const;
    [[nodiscard]] bool HasDecor(std::int32_t decor) const;
    [[nodiscard]] bool IsOwned(const ClanFlag& flag) const;
    [[nodiscard]] bool IsChosen(const Tile& tile) const;
    void ShowTiles() const;

    // ---- The flag
    void Change(const ClanFlag& next);
    void Roll();
    void ShowIdeas();
    void Save();
    void Checked(const std::string& code, const Core::Clan::ClanFlagCheck& check);
    void Saved(const std::string& code);
    void LookUp(const std::string& code); // whether it is saved: nobody answered
    void Refused(std::string_view why, const Core::Clan::ClanFlagCheck* check, std::int64_t leftMs);
    void Say(Note note);
    void Refresh();
    [[nodiscard]] Note Verdict() const; // without asking anybody
    [[nodiscard]] std::string Text(Note note) const;

    ClanFlagView* _preview = nullptr;
    std::unique_ptr<SettingsSegments> _tabs;
    std::unique_ptr<SettingsSegments> _slots;
    std::vector<Tile> _tiles;

    IClanService* _clans = nullptr;
    std::function<void(const std::string&)> _chosen; // none for a clan that has a flag
    ClanFlag _flag;
    std::string _saved;        // code of the clan's flag; empty without one
    std::int32_t _emblems = 0; // that the clan has won
    std::int32_t _decor = 0;
    std::int32_t _tab = 0;
    std::int32_t _slot = 0;          // whose colour is chosen
    std::vector<std::string> _ideas; // codes
    Note _note = Note::Hint;
    std::int64_t _waitDays = 0;
    std::string _similarName;
    std::string _similarPart;
    bool _isBusy = false;
};
}
