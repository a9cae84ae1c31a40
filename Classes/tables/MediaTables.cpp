/*
 * Binds the columns of the tables for sounds, skeleton models, effects and avatars to their
 * fields, and finds the file of a sound. The avatar's bones must be read before its body effects,
 * because the reader of the effects pairs files with the bones already in the row.
 */
#include "tables/MediaTables.h"

#include "engine/Log.h"
#include "tables/FieldText.h"

TABLE(SoundData, "sound") {
    COLUMN(m_nId);
    COLUMN(m_strFile);
}

std::string soundFile(int soundId) {
    // Kept between calls, so that a sound played again and again doesn't fill the log.
    static std::set<int> missing;
    const TDataManager<SoundData>* sounds = TDataManager<SoundData>::m_pMySelf;
    // Leaves before the set is touched: a number asked for while there is no table can still be
    // reported later.
    if (soundId == -1 || !sounds) return "";
    const SoundData* sound = sounds->GetDataByID(soundId);
    if (!sound && missing.insert(soundId).second) engine::log("Sound %d has no row in the table", soundId);
    return sound ? sound->m_strFile : "";
}

TABLE(SkeletonData, "skeleton") {
    COLUMN(m_nId);
    COLUMN(m_strSkeleton);
    COLUMN(m_strAtlas);
    COLUMN(m_strTexture);
}

TABLE(EffectData, "effect") {
    COLUMN(m_nId);
    COLUMN(m_nKind);
    COLUMN(m_nResourceId).optional();
    COLUMN(m_strFile).requiredIf("kind", EffectData::Skeleton, EffectData::EffectFile);
    COLUMN(m_fScale).optional();
    COLUMN(m_bFlip);
    COLUMN(m_strName);
}

// The files stand in the order of the bones of the column before.
static bool readBodyEffects(AvatarData& row, std::string_view text, int) {
    std::string_view file;
    // Cuts off the last separator and what follows it, so a list of several files has to end with
    // one. A text without any separator stays whole.
    text = text.substr(0, text.rfind(';'));
    for (const std::string& bone : row.m_vecEffectBone) {
        // Bones without a file left get no effect, and files beyond the last bone are ignored. A
        // bone named twice uses up two files but keeps the first.
        if (!fieldText::nextPiece(text, ';', file)) break;
        row.m_mapBodyEffect.emplace(bone, file);
    }
    return true;
}

TABLE(AvatarData, "avatar") {
    COLUMN(m_nId);
    COLUMN(m_strName);
    COLUMN(m_strIcon);
    COLUMN(m_nSkeletonId).link("skeleton");
    COLUMN(m_strSkin).size(64).optional();
    COLUMN(m_nBodyWidth);
    COLUMN(m_nHitWidth);
    COLUMN(m_nBodyHeight);
    COLUMN(m_nGroundOffset);
    // The order must match AvatarData::Animation, as the loop stores column i in place i: "skill1"
    // is at 6, FirstSkill, and "dizzy" at 17, DizzyStand. A name too few would leave a null
    // pointer at the end.
    static const char* const animations[AvatarData::AnimationCount] = {
        "idle",    "idleShow", "stand",  "move",   "hit",    "death",  "skill1", "skill2",
        "skill3",  "skill4",   "skill5", "skill6", "skill7", "skill8", "skill9", "skill10",
        "skill11", "dizzy",    "hit2",   "win",    "fail",   "enter",  "rush"};
    for (int i = 0; i < AvatarData::AnimationCount; i++)
        COLUMN_AS(animations[i], m_arrAnimation[i]).size(32).optional();
    COLUMN(m_nAttackFrames);
    COLUMN(m_vecEffectBone).closed().optional();
    COLUMN_READ("bodyEffect", readBodyEffects, 0).optional();
    COLUMN(m_nHitEffectId).link("effect");
    COLUMN(m_nFrontEffectId).link("effect");
    COLUMN(m_nBackEffectId).link("effect");
    COLUMN(m_strText);
}
