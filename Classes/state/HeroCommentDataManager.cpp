/*
 * Collects the comments on one hero as the pages of the server arrive. Page 1 starts the panel
 * afresh and later pages are appended, so they have to be applied in order. The player's own
 * comment and his likes are then worked into what is already there.
 */
#include "state/HeroCommentDataManager.h"

#include "messages/Heroes.pb.h"
#include "state/HeroDataManager.h"

static StruHeroCommentPanel::StruComment toComment(const PB_HeroComment& message) {
    return {message.id(),        message.rolename(),  message.rolelevel(), message.comment(),
            message.likecount(), message.ispopular(), message.islike()};
}

void HeroCommentDataManager::UpdateHeroCommentPanel(const SC21914& page) {
    bool isFirst = page.pagenum() == 1;
    if (isFirst) InitParams();
    // Only a later page can end the list; an empty first one leaves the flag as InitParams set it.
    if (!isFirst && page.comments().empty()) m_panel.m_bNoMore = true;
    for (const PB_HeroComment& comment : page.comments())
        (comment.ispopular() ? m_panel.m_vecPopular : m_panel.m_vecComment).push_back(toComment(comment));
    // Most likes first. Likes of 5, 9 and 5 become 9, 5, 5, the equal ones as the server sent
    // them.
    if (isFirst)
        std::stable_sort(
            m_panel.m_vecPopular.begin(), m_panel.m_vecPopular.end(),
            [](const auto& left, const auto& right) { return left.m_nLikeCount > right.m_nLikeCount; });

    m_panel.m_nHeroTemplateId = page.herotemplateid();
    const HeroItemData* hero = heroes().GetDataById(page.herotemplateid());
    m_panel.m_strHeroName = hero ? hero->m_strName : "";
    m_panel.m_nOrderType = page.ordertype();
    m_panel.m_nPageNum = page.pagenum();
    m_panel.m_nPageSize = page.pagesize();
}

void HeroCommentDataManager::InsertHeroComment(const PB_HeroComment& comment) {
    const int kLatest = 0;
    bool isFront = m_panel.m_nOrderType == kLatest;
    m_panel.m_vecComment.insert(isFront ? m_panel.m_vecComment.begin() : m_panel.m_vecComment.end(),
                                toComment(comment));
}

void HeroCommentDataManager::SetLiked(int64_t commentId, int likeCount) {
    // Both lists are searched to their ends, so a comment that stands in each is changed in each.
    for (auto* comments : {&m_panel.m_vecPopular, &m_panel.m_vecComment})
        for (auto& comment : *comments) {
            if (comment.m_llId != commentId) continue;
            comment.m_nLikeCount = likeCount;
            comment.m_bLiked = true;
        }
}
