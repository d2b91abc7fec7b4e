"""Artifacts and skins, and the fragments that make them."""
from kit import *
from rules import heroes_wardrobe

STRENGTHENED = 1, 3, 101, 2, 22, 23  # the attributes of every artifact
FIRST_GRADE = 2
OWNED, USED_UP = 0, 1  # the states of skins and their fragments


@holding(Kind.ArtifactDebris)
def artifact_fragments(game, kind, id, change):
    stacks = game.fields("GC_Update_ArtifactFragment")["artifactFragmentBean"]
    stack, status = change_stack(game, stacks, "artifactFragmentId", id, change)
    game.push("GC_Update_ArtifactFragment", {"artifactFragmentBean": [stack | {"statusType": status}]})
    stack["statusType"] = ADDED  # as the login sends it


@holding(Kind.SkinFragment)
def skin_fragments(game, kind, id, change):
    stacks = game.fields("GC_Update_SkinFragment_Info")["skinFragmentDataList"]
    stack, _ = change_stack(game, stacks, "skinFragmentId", id, change)
    game.push("GC_Update_SkinFragment_Info",
              {"skinFragmentDataList": [stack | {"statusType": OWNED if stack["count"] else USED_UP}]})


@holding(Kind.Artifact)
def artifacts(game, kind, id, change):
    if change < 0:
        raise Refused()
    for _ in range(change):
        artifact = {"artifactKey": game.new_key(), "artifactId": id, "artifactGrade": FIRST_GRADE, "heroKey": 0,
                    "StrengPropList": [{"propKind": kind, "propLevel": 1} for kind in STRENGTHENED]}
        heroes_wardrobe.Artifacts(game).all().append(artifact)
        game.push("GC_UpDate_Artifact_List", {"statusType": ADDED, "updateArtifactList": [dict(artifact)]})


@holding(Kind.Skin)
def skins(game, kind, id, change):
    if change < 0:
        raise Refused()
    for _ in range(change):
        row = table("skinTemplateVO")[id]
        skin = {"skinKey": game.new_key(), "skinId": id, "skinType": row.type, "heroKey": 0, "limitTime": row.time}
        heroes_wardrobe.skins(game).append(skin)
        heroes_wardrobe.push_skin(game, skin)
    game.push("GC_UpDate_ItemBagInfo_List", {"itemType": Kind.Skin, "itemId": id})  # announces it; the bag stays as it is


@rule
def CG_Show_Skin_Handbook(game, request):
    """Also the costumes that the player has had once."""
    known = game.state("costumes").setdefault("known", [])
    known += sorted({skin["skinId"] for skin in heroes_wardrobe.skins(game)} - set(known))
    yield "GC_Show_Skin_Handbook", {"receiveSkinList": known}


@rule
def CG_Compose_ArtifactInfo(game, request):
    row = table("ArtifactFragmentTemplateVO").get(request.artifactId)
    if not row or request.num < 1:
        raise Refused()
    game.pay(Kind.ArtifactDebris, row.ID, row.synthesis * request.num)
    made = game.give(Kind.Artifact, row.artfactID, request.num)
    yield "GC_Compose_ArtifactInfo"
    yield "GC_Sys_Reward", {"rewardList": [made]}


@rule
def CG_Compose_Skin(game, request):
    stacks = game.fields("GC_Update_SkinFragment_Info")["skinFragmentDataList"]
    id = next((stack["skinFragmentId"] for stack in stacks if stack["key"] == request.key), None)
    if not id or request.num < 1:
        raise Refused()
    row = table("skinFragmentTemplateVO")[id]
    game.pay(Kind.SkinFragment, id, row.synthesis * request.num)
    made = game.give(Kind.Skin, row.skinID, request.num)
    yield "GC_Compose_Skin"
    yield "GC_Sys_Reward", {"rewardList": [made]}
