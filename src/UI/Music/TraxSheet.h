#pragma once

#include <array>
#include <string>
#include <vector>

#include "Base/Event.h"
#include "Services/Audio/AlbumPlayer.h"
#include "UI/Menu/MenuSheet.h"

namespace Tornik::Services::Audio
{
class AudioDirector;
}

namespace Tornik::UI
{
class TraxGlyph;

// The music player of the menus: what plays, all songs of the album and of the races, and the one that greets the
// player.
class TraxSheet final : public MenuSheet
{
public:
    explicit TraxSheet(MenuContext& context);

    void Open(); // on the list that plays
    void ShowTab(Services::Audio::TraxList list);
    void Hide() override;

private:
    using Song = Services::Audio::Song;
    using TraxList = Services::Audio::TraxList;
    using Place = Services::Audio::AlbumPlayer::Place;
    struct Row
    {
        Ui::Button* Root;
        Place Song;
        std::string Id;
        std::array<Ui::Element*, 3> Bars;
    };

    void BuildRows();
    void AddRow(Ui::Element& in, Place place);
    void PaintCover(Ui::Element& cover, const Song* song, TraxList list) const;
    [[nodiscard]] const Song* SongAt(Place place) const;
    [[nodiscard]] Place Shown() const; // what plays, or will play next
    [[nodiscard]] std::string Opening() const;

    void Refresh();
    void Step();
    void TogglePlay();
    void SetOpening(std::string_view id);
    void ToggleShuffle();
    void ScrollToCurrent() const;
    void ShowThumb() const;

    Ref<Services::Audio::AudioDirector> _audio;
    std::vector<Row> _rows;
    TraxGlyph* _play = nullptr;
    std::string _cover; // the class of the large one
    Ui::Job _step;
    Subscription _songs;
};
}
