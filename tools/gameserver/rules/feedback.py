"""Reports to the support, which thanks for each and does no more."""
from kit import *

BY_SUPPORT, BY_PLAYER = 1, 2


def reports(game):
    return game.state("feedback").setdefault("reports", [])


def report_with(game, record):
    for report in reports(game):
        if report["recordId"] == record:
            return report
    raise Refused()


def conversation(game, report):
    report["unread"] = 0
    lines = [{"isSend": author, "message": game.translated(text)} for author, text in report["lines"]]
    return "GC_Show_Problem_Dispose", {
        "recordId": report["recordId"], "describe": game.translated(report["describe"]), "lastSendTime": report["submitTime"],
        "messageNum": sum(line["isSend"] == BY_PLAYER for line in lines), "replyInfoList": lines}


@rule
def CG_Show_Survey_Info(game, request):
    fresh = [each for each in reports(game) if day_of(each["submitTime"]) == this_day()]
    yield "GC_Show_Survey_Info", {"submitNum": len(fresh), "totalNum": len(reports(game))}


@rule
def CG_Submit_Problem(game, request):
    record = max((each["recordId"] for each in reports(game)), default=0) + 1
    reports(game).append({"recordId": record, "submitTime": now(), "type": request.type, "state": 0, "unread": 1,
                          "describe": request.describe, "lines": [[BY_SUPPORT, "Thank you! We are looking into it."]]})
    del reports(game)[:-constants().feedBackStorageLimit]
    yield "GC_Submit_Problem", {"bugId": record}


@rule
def CG_Show_Tickl_Record(game, request):
    shown = ("recordId", "submitTime", "type", "state", "unread")
    yield "GC_Show_Tickl_Record", {"ticklInfoList": [{name: each[name] for name in shown} for each in reports(game)]}


@rule
def CG_Show_Problem_Dispose(game, request):
    yield conversation(game, report_with(game, request.recordId))


@rule
def CG_Send_Supple_Message(game, request):
    report = report_with(game, request.recordId)
    report["lines"].append([BY_PLAYER, request.message])
    yield conversation(game, report)
