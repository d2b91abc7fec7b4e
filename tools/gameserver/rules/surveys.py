"""Surveys, each of which is answered and paid for once."""
from kit import *
from rules import activities
from rules.activities import TAKEN

SURVEYS = 508  # a type of activity
REQUIRED = 1  # the questionRule of a question that has to be answered


@rule
def CG_Complete_NewQuestionnaire(game, request):
    activity = activities.required(game, SURVEYS)
    survey = next((each for each in activities.entries(game, activity).values() if each["jumpTo"] == str(request.id)), None)
    needed = {id for id in table("answerTemplateVO")[request.id].question if table("questionTemplateVO")[id].questionRule == REQUIRED}
    given = {each["questionId"] for each in request.answerList if each["answerStr"] or each["otherAnswerStr"]}
    if not survey or survey["rewardState"] == TAKEN or needed - given:
        raise Refused()
    survey["rewardState"] = TAKEN
    yield "GC_Complete_NewQuestionnaire"
    yield activity["kind"], activities.detail(game, activity)
    yield "GC_Sys_Reward", {"rewardList": game.give_all(survey["itemRewardList"])}
