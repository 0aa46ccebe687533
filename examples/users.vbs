' Lists the users of a group, then creates a user in it, changes the user and erases it again.
'
'     ./run cscript //nologo examples/users.vbs [GROUP]
Option Explicit

Const USERS = 1, NOT_FOUND = 1013, NO_MORE = 1041
Const OWN_SECURITY = 1, MONDAY = 2

Dim groupName
groupName = "Sales@Acme"
If WScript.Arguments.Count > 0 Then groupName = WScript.Arguments(0)

' The objects raise no errors of their own: each call leaves a status.
Sub Expect(target, status, doing)
    If target.ObjectErrorCode <> status Then
        WScript.Echo "Could not " & doing & ": " & target.ObjectErrorCode & " " & target.ErrorString
        WScript.Quit 1
    End If
End Sub

' A text comes back in the string that was passed, padded with zeros.
Function Unpadded(buffer)
    Unpadded = Left(buffer, InStr(buffer & Chr(0), Chr(0)) - 1)
End Function

Sub ListUsers()
    Dim group, name, kind, subtype
    Set group = CreateObject("Dirvale.Container")
    group.ContainerName = groupName
    Expect group, 0, "open " & groupName

    WScript.Echo "Users of " & group.ContainerName & ", on server " & group.ServerName & ":"
    group.ReadMemberType = USERS
    name = Space(64)
    Do While group.ReadNextMember(name, kind, subtype)
        WScript.Echo "  " & Unpadded(name)
    Loop
    Expect group, NO_MORE, "list " & groupName
End Sub

Sub CreateUser(name)
    Dim user
    Set user = CreateObject("Dirvale.User")
    user.UserName = name
    Expect user, NOT_FOUND, "create " & name

    Randomize
    user.New Hex(Int(Rnd * &H7FFFFFFF))
    user.Description = "Summer intern"
    user.LoginDisabled = True
    user.CommitChanges
    Expect user, 0, "create " & name
    WScript.Echo "Created " & user.UserName & ": " & user.Description
End Sub

Sub ChangeAndEraseUser(name)
    Dim user
    Set user = CreateObject("Dirvale.User")
    user.UserName = name
    Expect user, 0, "open " & name

    user.Description = "Intern, Mondays only"
    user.TypeOfSecurity = OWN_SECURITY
    user.LoginTimes(MONDAY) = "08:00-17:00"
    user.CommitChanges
    Expect user, 0, "change " & name
    user.Renew
    WScript.Echo "Changed " & user.UserName & ": " & user.Description & ", " & user.LoginTimes(MONDAY)

    user.Erase
    Expect user, 0, "erase " & name
    WScript.Echo "Erased " & name
End Sub

ListUsers
CreateUser "Robin Example@" & groupName
ChangeAndEraseUser "Robin Example@" & groupName
