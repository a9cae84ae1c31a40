#pragma once

#include <functional>
#include <string>

#include "ui/IWindow.h"
#include "ui/TemplateList.h"
#include "windows/social/CorpsPopWindow/CorpsFoundingPage.h"
#include "windows/social/CorpsPopWindow/CorpsGiftsPage.h"
#include "windows/social/CorpsPopWindow/CorpsMemberPage.h"
#include "windows/social/CorpsPopWindow/CorpsRulesPage.h"

// What a player does with a corps, a page for each: founding one, dealing with a member, setting its rules,
// giving to its buildings. The pages share a choice of badges and a question before steps that hurt.
class CorpsPopWindow : public IWindow {
public:
    CorpsPopWindow();

    // For its pages
    void chooseIcon(std::function<void(int iconTemplateId)> onChosen);
    // "Really? SOMEBODY has to leave." The name is coloured wherever it stands.
    struct Question {
        std::string middle;
        std::string end;
        bool isNameLast = false;
    };
    void ask(const Question& question, std::function<void()> onYes);
    void takeBackQuestion() { setShown("pan_tip", false); }

protected:
    void onLoad() override;
    void onTick() override;

private:
    enum Page { Founding = 0, Member = 2, Rules = 3, Gifts = 4 };

    void showPage(const Params& params);
    void fillIconRow(const Form& row, int firstIcon);

    std::function<void(int)> m_onIconChosen;
    TemplateList m_icons;
    engine::Color3B m_nameColor;
    engine::Color3B m_wordsColor;

    CorpsFoundingPage m_founding{*this};
    CorpsMemberPage m_member{*this};
    CorpsRulesPage m_rules{*this};
    CorpsGiftsPage m_gifts;
};
