#pragma once

#include "engine/TextInput.h"
#include "state/HeroCommentDataManager.h"
#include "ui/GrowingList.h"
#include "ui/IWindow.h"

// What players think of a hero. Popular opinions stand above the others; pulling the list beyond its end
// brings more. The player can agree, and add his own.
class HeroCommentWindow : public IWindow, private engine::EditBoxDelegate {
public:
    HeroCommentWindow();

protected:
    void onLoad() override;

private:
    void editBoxEditingDidBegin(engine::EditBox* box) override;
    void editBoxEditingDidEnd(engine::EditBox* box) override;

    using Comment = StruHeroCommentPanel::StruComment;

    void updateWidget();
    void fillIn(const Form& row, const Comment& comment);
    void showOrder(int order);
    void like(const Comment& comment);
    void showWords(const std::string& words);
    void write();

    GrowingList m_comments;
    std::string m_hint;   // stands there until he has written something
    std::string m_words;  // that he has written
};
