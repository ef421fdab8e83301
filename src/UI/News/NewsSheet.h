#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Core/Meta/News/NewsItem.h"
#include "Engine/Waits.h"
#include "UI/Menu/MenuSheet.h"
#include "UI/News/NewsPictures.h"

namespace Tornik::UI
{
// What is new in the game: the first as a large postcard, the others beside it, and each to be read. Shows what the
// device has and never waits for the network.
class NewsSheet final : public MenuSheet
{
public:
    explicit NewsSheet(MenuContext& context);

    void Open();
    void Hide() override;
    void Back() override;
    [[nodiscard]] bool HidesChrome() const override { return true; }

private:
    using NewsItem = Core::Meta::NewsItem;
    struct Card
    {
        Ui::Element* Root;
        Ui::Element* Art;
        Ui::Element* Words;
        Ui::Label* Tag;
        Ui::Label* Title;
        Ui::Label* When;
        Ui::Element* Dot;
        std::size_t Item = 0; // of the shown ones
    };

    void Take(std::vector<NewsItem> items);
    void Follow(); // a newer list has come
    void ShowChips();
    void ShowList();
    void ShowCard(Card& card, std::size_t item);
    Card& AddCard(Ui::Element& in);
    void ShowWords(std::string_view label, std::string_view text, int lines) const;
    void ShowTag(Ui::Label* tag, const NewsItem& item) const;
    void Read(const NewsItem& item);
    void CloseItem();
    [[nodiscard]] bool IsReading() const;
    [[nodiscard]] std::string ButtonText(const NewsItem& item) const; // empty without one
    void Act(const NewsItem& item);
    void GoTo(std::string_view target);
    void OpenLink(const std::string& link) const;
    void Fit();
    void FitCards();
    [[nodiscard]] std::vector<Ui::Element*> ArtInView() const;

    std::vector<NewsItem> _all;
    std::vector<NewsItem> _shown; // of the chosen kind
    std::string _kind;            // empty: all
    NewsItem _read;
    std::vector<Card> _cards;
    NewsPictures _pictures;
    std::int64_t _seen = 0; // when the newest of the last visit was published
    WaitOwner _drawn;
};
}
