@echo off
rem Installs what is staged, once for each build; every lab workstation is a copy of the result.
rem Parts that are not built are passed over.
rem The argument is "true" for a test.

set PATH=C:\windows\system32;C:\windows;C:\Orvex;C:\Lab
reg add "HKLM\System\CurrentControlSet\Control\Session Manager\Environment" /v PATH /d "%PATH%" /f
reg add HKLM\SOFTWARE\Tolmar /v HOME /d C:\Orvex /f
reg add HKLM\SOFTWARE\Tolmar /v Location /d USA /f
C:\Lab\labsetup.exe
if errorlevel 1 exit /b 1

rem The attribute view file lies on the first server's system volume, which a login maps to drive Z:.
mkdir "C:\volumes\orvex files@s1@servers\messages"
copy C:\Lab\orvex.avd "C:\volumes\orvex files@s1@servers\messages"
if exist C:\Orvex\ORXOLE.dll regsvr32 /s C:\Orvex\ORXOLE.dll
if exist C:\Orvex\ORXSHELL.reg regedit /S C:\Orvex\ORXSHELL.reg

rem The spooler then finds the print router in C:\Lab.
del C:\windows\system32\localspl.dll

rem Where the setup library looks for its resources on a machine that has no client yet.
if exist C:\Orvex\Resource\USA\ORXCLIR.dll copy C:\Orvex\Resource\USA\ORXCLIR.dll C:\windows\system32

rem Few tests need the console, and those install it themselves.
if not "%1"=="true" if exist C:\Orvex\ZELAPP.exe call C:\Orvex\install_console.cmd
