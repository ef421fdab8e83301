#pragma once

#include <gmock/gmock.h>

#include "Base/Dates.h"
#include "Services/Backend/FakeClanService.h"
#include "Services/L.h"
#include "Services/ServiceLocator.h"
#include "UI/Clan/ClanFlagSheet.h"
#include "UI/Clan/ClanSheet.h"
#include "UI/SheetFixture.h"

namespace Tornik::UI
{
using namespace Core::Clan;
using testing::ElementsAre;
using Tab = ClanSheet::Tab;

constexpr std::int64_t Minute = 60'000;

inline ClanCard Clan(std::string cid, ClanEntry entry = ClanEntry::Open)
{
    ClanCard card;
    card.Cid = std::move(cid);
    card.Name = "Martılar";
    card.Tag = "MRT";
    card.Flag = ClanFlag{3, 1, 1, 2, 16, 11}.Encode();
    card.Entry = entry;
    return card;
}

class ClanTest : public SheetTest
{
protected:
    ClanTest()
    {
        L::Override(L::Language::Turkish);
        Services::PlayerProfile::SetNick("Ada");
        Services::ServiceLocator::Register<Services::Backend::IClanService>(_clans);
        Clans.Own = Member(ClanRole::Leader);
        Clans.Joined.Ok = true;
        Clans.Talk = ClanFeedView{.Cards = {}, .ReadMs = 1, .V11 = true};
        Clans.Found = ClanFindView();
        Open();
        Context.Toaster = std::make_unique<ToastView>(*Context.Root);
        Flags = &Context.Nav.Add<ClanFlagSheet>(Context);
        Sheet = &Context.Nav.Add<ClanSheet>(Context);
    }
    ~ClanTest() override
    {
        Services::ServiceLocator::Clear();
        L::Override(L::Language::Auto);
    }

    static ClanView Member(ClanRole role)
    {
        ClanView view;
        view.V11 = true;
        view.Clan = Clan("c1");
        view.MyCid = "c1";
        view.MyRole = role;
        view.Members = {{"ada", "Ada", role}, {"bora", "Bora"}, {"can", "Can", ClanRole::Member, 0, true}};
        return view;
    }
    void Show(std::optional<Tab> tab = {})
    {
        Sheet->Open(tab);
        Clans.AnswerAll();
        Seconds(0.5);
    }
    void Write(std::string text) // on a real keyboard
    {
        Frames(2);
        _application.Queue({.What = InputEvent::Kind::TextTyped, .Text = std::move(text)});
        Frames(2);
    }
    void Change() // as the backend tells it
    {
        Clans.Changed()();
        Frames(3);
    }
    void Do(std::string_view name) // and hear what came of it
    {
        Press(name);
        Frames(2);
        Clans.AnswerAll();
        Frames(3);
    }
    [[nodiscard]] bool Sees(std::string_view name) const
    {
        const auto* const element = Context.Root->Find(name);
        return element && element->IsShown();
    }
    [[nodiscard]] std::string Text(std::string_view name) const
    {
        const auto* const text = Context.Root->Find<Ui::TextElement>(name);
        return text && text->IsShown() ? text->Text() : std::string();
    }
    [[nodiscard]] std::string Toast() const { return Context.Toaster->Newest(); }
    [[nodiscard]] std::vector<Ui::Element*> Rows() const { return Context.Root->Find("cl-feed-rows")->All("cl__ev"); }
    ClanFeedCard& Say(std::string uid, std::string nick, std::int32_t message = 1)
    {
        ClanFeedCard card;
        card.Kind = ClanFeedKind::Say;
        card.Id = static_cast<std::int32_t>(Clans.Talk->Cards.size()) + 1;
        card.Uid = std::move(uid);
        card.Nick = std::move(nick);
        card.Message = message;
        card.AtMs = Dates::NowMs() - Minute;
        card.Reactions.assign(5, 0);
        return Clans.Talk->Cards.emplace_back(std::move(card));
    }
    void Hear()
    {
        Clans.News()(ClanNewsItem{.Card = Clans.Talk->Cards.back()});
        Clans.AnswerAll();
        Frames(3);
    }

private:
    std::shared_ptr<Tests::FakeClanService> _clans = std::make_shared<Tests::FakeClanService>();

protected:
    Tests::FakeClanService& Clans = *_clans;
    ClanSheet* Sheet = nullptr;
    ClanFlagSheet* Flags = nullptr;
};
}
